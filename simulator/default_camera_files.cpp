// The camera files that the boards name by default. They say what the boards would do anyway, and nothing of any real
// camera: they are there to be edited.
#include "simulator/installer.h"

namespace simulator {

namespace {

// A section for each model, so that storing from one leaves the others alone.
struct Section {
    const char* model;
    int depth;
};

std::string cameraFile(const std::string& window, const std::string& largest, std::initializer_list<Section> sections)
{
    std::string text = "CameraFile (6.64) {\n";
    for (const auto& [model, depth] : sections) {
        text += "   InterfaceInfo (" + std::string(model) + ") {\n";
        text += "      MaxImageSize (" + largest + ")\n";
        text += "      AcquisitionWindow (" + window + ")\n";
        text += "      BitDepth (" + std::to_string(depth) + ")\n";
        text += "      FrameTimeout (100)\n";
        text += "   }\n";
    }
    return text + "}\n";
}

// The sensor decides the rest.
constexpr const char* smartCamera = R"(CameraFile (6.64) {
   Manufacturer (Corvane)
   Model (Sevrin Series)
   InterfaceInfo (61xx) {
      BitDepth (8)
   }
}
)";

// Every key that Tavik, Relup or Gorup uses, for a save would write 0 for one that only the others have. Each of them
// keeps its own ACQWinXoff.
constexpr const char* oldStyleRS170 = R"([GRABIX_HEADER]
Version = 10

[CAMERA_DATA]
InterfaceTypeEx = 2058
)";

} // namespace

std::vector<DefaultFile> defaultCameraFiles()
{
    return {
        {"rs170.qcf", oldStyleRS170},
        {"RS-170(Somav).qcf", cameraFile("120, 21, 640, 480", "780, 525", {{"6014", 10}})},
        {"RS-170(Pudex).qcf", cameraFile("120, 21, 640, 480", "780, 525", {{"6015", 10}})},
        {"Redlake ES 1.0.qcf", cameraFile("0, 0, 1300, 1030", "1300, 1030", {{"6017", 16}, {"6018", 32}})},
        {"Cohu 7700CL.qcf", cameraFile("0, 0, 512, 512", "512, 512", {{"6019", 8}, {"6021", 8}})},
        {"Adimec 1000M Single.qcf",
         cameraFile("0, 0, 1004, 1004", "1004, 1004", {{"6020", 8}, {"6023", 8}, {"6026", 8}})},
        {"Basler A504k.qcf", cameraFile("0, 0, 1280, 1024", "1280, 1024", {{"6022", 8}, {"6024", 8}, {"6025", 8}})},
        {"img0.qcf", smartCamera},
    };
}

} // namespace simulator
