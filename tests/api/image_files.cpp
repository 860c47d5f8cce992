// Saving images as files, and reading them back.
#include <png.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <csignal>
#include <fstream>
#include <future>

#include "tests/support/acquisition_test.h"
#include "tests/support/scratch.h"

namespace {

class SavedImage : public Acquisition {
protected:
    const std::string path = scratchFolder() / "image.png";

    // Reads the pixels of the file, and checks its format and its size.
    Bytes readPixels(u32 format, u32 width, u32 height) const
    {
        png_image file{.version = PNG_IMAGE_VERSION};
        if (!png_image_begin_read_from_file(&file, path.c_str())) return {};
        EXPECT_EQ(std::tie(file.format, file.width, file.height), std::tie(format, width, height));
        Bytes pixels(PNG_IMAGE_SIZE(file));
        EXPECT_TRUE(png_image_finish_read(&file, nullptr, pixels.data(), 0, nullptr));
        return pixels;
    }
};

} // namespace

TEST_F(SavedImage, ContainsTheCompleteRowsOfItsBuffer)
{
    const Layout layout{0, 0, 192};
    set(IMG_ATTR_ROWPIXELS, layout.rowPixels);
    Bytes buffer(layout.size(all), untouched);
    void* image = buffer.data();
    ASSERT_EQ(imgSnap(session, &image), 0);
    ASSERT_EQ(imgSessionSaveBufferEx(session, image, path.c_str()), 0);
    EXPECT_EQ(readPixels(PNG_FORMAT_GRAY, layout.rowPixels, all[3]), buffer);
}

TEST_F(SavedImage, HasItsColorsInTheRightOrder)
{
    constexpr u32 rgb32 = 0;
    ASSERT_EQ(grabixuChangeExecutionState(session, GRABIX_STATE_OPEN), 0);
    set(IMG_ATTR_COLOR_IMAGE_REP, rgb32);
    const u32 width = get(IMG_ATTR_ROWPIXELS), height = get(IMG_ATTR_ROI_HEIGHT);
    std::vector<u32> callerPixels(width * height, 0x00112233);
    // A buffer of the library can contain a decoded color image although the session's pixels are gray.
    void* libraryBuffer = nullptr;
    ASSERT_EQ(imgCreateBuffer(session, GRABIX_SYSTEM_MEMORY, 4 * width * height, &libraryBuffer), 0);
    std::copy(callerPixels.begin(), callerPixels.end(), static_cast<u32*>(libraryBuffer));
    for (const auto& [bits, buffer] : {std::pair{8, libraryBuffer}, {32, static_cast<void*>(callerPixels.data())}}) {
        set(IMG_ATTR_BITSPERPIXEL, bits);
        ASSERT_EQ(imgSessionSaveBufferEx(session, buffer, path.c_str()), 0);
        const Bytes pixels = readPixels(PNG_FORMAT_RGB, width, height);
        ASSERT_FALSE(pixels.empty());
        EXPECT_EQ(Bytes(pixels.end() - 3, pixels.end()), (Bytes{0x11, 0x22, 0x33}));
    }
}

TEST_F(SavedImage, ReplacesAnotherFileOnlyWhenComplete)
{
    Bytes buffer(all[2] * all[3]);
    ASSERT_EQ(imgSessionSaveBufferEx(session, buffer.data(), path.c_str()), 0);
    std::ranges::generate(buffer, std::rand);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{10, before.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_EQ(imgSessionSaveBufferEx(session, buffer.data(), path.c_str()), GRABIX_ERROR_FILE_WRITE);
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(readPixels(PNG_FORMAT_GRAY, all[2], all[3]), Bytes(buffer.size()));
}

// The user may write the existing file, but may not create files in its folder.
TEST_F(SavedImage, CanOverwriteAFileInAReadOnlyFolder)
{
    namespace fs = std::filesystem;
    constexpr uid_t nobody = 65534;
    const fs::path before = fs::current_path(), folder = scratchFolder() / "shut";
    Bytes buffer(all[2] * all[3]);
    std::ranges::generate(buffer, std::rand);
    // Random pixels make a larger file than the next image, so saving that image must truncate the file.
    ASSERT_EQ(imgSessionSaveBufferEx(session, buffer.data(), path.c_str()), 0);
    fs::create_directory(folder);
    fs::rename(path, folder / "image.png");
    fs::permissions(folder / "image.png", fs::perms(0666));
    fs::permissions(folder, fs::perms(0555));
    fs::current_path(folder);

    const uid_t user = geteuid();
    ASSERT_EQ(user == 0 ? seteuid(nobody) : 0, 0);
    const i32 status = imgSessionSaveBufferEx(session, Bytes(buffer.size()).data(), "image.png");
    const i32 statusOfNew = imgSessionSaveBufferEx(session, buffer.data(), "new.png");
    ASSERT_EQ(seteuid(user), 0);
    fs::current_path(before);
    fs::permissions(folder, fs::perms(0755));
    fs::rename(folder / "image.png", path);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(statusOfNew, GRABIX_ERROR_FILE_OPEN_FOR_WRITING);
    EXPECT_EQ(readPixels(PNG_FORMAT_GRAY, all[2], all[3]), Bytes(buffer.size()));
    EXPECT_TRUE(fs::is_empty(folder));
}

TEST_F(SavedImage, ReportsWhyItCannotBeSaved)
{
    Bytes buffer(all[2] * all[3]);
    const std::filesystem::path full = scratchFolder() / "full.png";
    std::filesystem::create_symlink("/dev/full", full);
    EXPECT_EQ(imgSessionSaveBufferEx(session, buffer.data(), full.c_str()), GRABIX_ERROR_FILE_WRITE);
    EXPECT_EQ(imgSessionSaveBufferEx(session, buffer.data(), "/proc/none/a.png"), GRABIX_ERROR_FILE_OPEN_FOR_WRITING);
    EXPECT_EQ(imgSessionSaveBufferEx(session, buffer.data(), "a.txt"), GRABIX_ERROR_FILE_EXTENSION);
    EXPECT_EQ(imgSessionSaveBufferEx(session, nullptr, path.c_str()), GRABIX_ERROR_NULL_POINTER);

    std::filesystem::remove(path);
    void* area = nullptr;
    ASSERT_EQ(imgSnapArea(session, &area, 0, 0, 64, 64, 64), 0);
    EXPECT_EQ(imgSessionSaveBufferEx(session, area, path.c_str()), GRABIX_ERROR_BUFFER_TOO_SMALL);

    // In each of these color formats, a pixel needs a different number of bytes than the buffer has for it.
    ASSERT_EQ(grabixuChangeExecutionState(session, GRABIX_STATE_OPEN), 0);
    buffer.resize(4 * buffer.size());
    for (const auto& [bits, representation] : {std::pair{8, 0}, {8, 18}, {12, 4}}) {
        set(IMG_ATTR_BITSPERPIXEL, bits);
        set(IMG_ATTR_COLOR_IMAGE_REP, representation);
        EXPECT_EQ(imgSessionSaveBufferEx(session, buffer.data(), path.c_str()), GRABIX_ERROR_BAD_COLOR_FORMAT);
    }
    EXPECT_FALSE(std::filesystem::exists(path));
}

// A pipe that nobody reads acts like a slow disk.
TEST_F(SavedImage, DoesNotKeepOtherThreadsFromTheBoard)
{
    ASSERT_EQ(imgSessionConfigureROI(session, 0, 0, image[3], image[2]), 0);
    void* buffer = nullptr;
    ASSERT_EQ(imgCreateBuffer(session, GRABIX_SYSTEM_MEMORY, 0, &buffer), 0);
    // Random pixels can't be compressed, so the file is larger than the buffer of the pipe.
    std::generate_n(static_cast<u8*>(buffer), image[2] * image[3], std::rand);
    const std::string pipe = scratchFolder() / "pipe.png";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    auto saving = std::async(std::launch::async, [&] { return imgSessionSaveBufferEx(session, buffer, pipe.c_str()); });
    std::ifstream reader(pipe); // returns when the saving thread has opened the pipe
    auto closing = std::async(std::launch::async, [&] { return imgClose(board, 1); });
    EXPECT_EQ(closing.wait_for(std::chrono::seconds(20)), std::future_status::ready);
    reader.ignore(std::numeric_limits<std::streamsize>::max());
    EXPECT_EQ(saving.get(), 0);
}
