#include "device/smartcamera/light_head_file.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "runtime/folders.h"

TEST(LightHeadFile, IgnoresTheCaseOfNamesAndRejectsOtherFolders)
{
    Status status;
    const std::filesystem::path folder = cameraFilesFolder(status);
    ASSERT_EQ(status.code(), 0);
    std::filesystem::create_directories(folder / "below");
    for (const char* name : {"Camera.QLF", "below/camera.qlf", "../camera.qlf"})
        std::ofstream(folder / name) << "[a::b::c::d]\n";
    EXPECT_TRUE(findLightHead("camera", "a::b::c::d"));
    EXPECT_FALSE(findLightHead("below/camera", "a::b::c::d"));
    EXPECT_FALSE(findLightHead("../camera", "a::b::c::d"));
}
