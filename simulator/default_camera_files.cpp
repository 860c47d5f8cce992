// The camera files that the boards use by default. They contain the default settings of the boards, and don't describe
// a real camera. Users can edit them.
#include "simulator/installer.h"

namespace simulator {

namespace {

// Each model has a section of its own, so that storing the settings of one model doesn't change those of the others.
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

// Doesn't contain the size of the image, because this depends on the sensor.
constexpr const char* smartCamera = R"(CameraFile (6.64) {
   Manufacturer (Corvane)
   Model (Sevrin Series)
   InterfaceInfo (61xx) {
      BitDepth (8)
   }
}
)";

// Tavik, Relup and Gorup share this file. It contains the keys of all three, because the first model that stores its
// settings would otherwise write 0 for the missing keys of the others. Only ACQWinXoff is left out, so that each model
// uses its own default.
constexpr const char* oldStyleRS170 = R"([GRABIX_HEADER]
Version = 10

[CAMERA_DATA]
InterfaceTypeEx = 2058
CameraType = 0
ACQWinYoff = 19
ACQWinWidth = 640
ACQWinHeight = 480
Mode = 1
Gain = 1
WhiteReference = 55
BlackReference = 0
ClampStart = 75
ClampStop = 105
HCOUNTStartRef = 779
ACQWinXoffRef = 0
ACQWinYoffRef = 0
ACQWinWidthRef = 0
ACQWinHeightRef = 0
TMBOutputFunction = 0
TMBNTSCIREEnable = 1
TMBBrightness = 0
TMBContrast = 1
TMBSaturation = 1
TMBChromaPhase = 0
TMBHueStartAngle = 0
ML6431_CsyncPolar = 0
ML6431_BlankPolar = 0
ML6431_ClampPolar = 0
ML6431_ClockSelect = 0
ML6431_LinePixels = 780
ML6431_BurstVal = 1
ML6431_CsyncRaw = 0
ML6431_RawClamp = 1
ML6431_TTLSync = 0
ML6431_Hdelay = 98
ML6431_NoiseGate = 1
ML6431_VCRmode = 0
ML6431_Sleepmode = 0
ML6431_Threshold = 1
ML6431_VGAmode = 0
ML6431_ClockDiv4 = 0
ML6431_VideoMode = 0
ML6431_ConfigPin3 = 0
ML6431_BlankWidth = 1
WhiteLevel_mV = 700
TMBInputSelect = 0
TMBLumaBandwidth = 0
TMBChromaTrap = 0
TMBLumaComb = 2
TMBPeakingEnable = 0
TMBChromaProcess = 1
TMBChromaBandwidth = 0
TMBChromaComb = 2
TMBVideoTrackingSpeed = 1
TMBRGBCoringLevel = 3
TMBHSLCoringLevel = 3
TMBHueCoringReplaceValue = 0
TMBRedGain = 1
TMBGreenGain = 1
TMBBlueGain = 1
kS127_pixsel = 0
kS127_fsec = 0
kS127_cifmp = 0
kS127_unit = 0
kS127_rgbh = 1
kS127_accfrz = 0
kS127_palm = 0
kS127_paln = 1
kS127_schcmp = 0
kS127_ctrack = 0
kS127_mnfsc = 3
kS127_mnsecam = 2
kS127_mnycmb = 1
kS127_mnccmb = 1
kS127_cgtc = 2
kS127_cftc = 1
kS127_odfst = 0
kS127_vsalg = 0
kS127_cdly = 12
kS127_vse = 0
kS127_valign = 0
kS127_havb = 16
kS127_have = 24
kS127_hs1b = 76
kS127_hs1e = 0
kS127_hs2b = 0
kS127_hs2e = 0
StartField = 1
ProgressiveScan = 0
AcquireField = 1
WhiteLevel_RelupE_mV = 810.909090909091
BlackLevel_RelupE_mV = 0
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
