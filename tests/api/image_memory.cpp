// How long images in buffers of the library remain valid. The address sanitizer detects when a freed image is read.
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cstring>
#include <functional>

#include "grabix/configuration.h"
#include "tests/support/model_test.h"
#include "tests/support/scratch.h"

namespace {

constexpr u32 models[] = {rusel, tavik, somav, sorvik};

class ImageMemory : public ModelTest {
protected:
    void openSmall(u32 typeCode)
    {
        SCOPED_TRACE(testing::Message() << std::hex << typeCode);
        open(typeCode);
        ASSERT_EQ(imgSessionSetROI(id, 0, 0, 48, 64), 0);
        bytes = get(IMG_ATTR_ROWPIXELS) * get(IMG_ATTR_ROI_HEIGHT) * get(IMG_ATTR_BYTESPERPIXEL);
    }
    Bytes contentOf(const void* image) const
    {
        const u8* const first = static_cast<const u8*>(image);
        return {first, first + bytes};
    }
    void* snap() const
    {
        void* image = nullptr;
        EXPECT_EQ(imgSnap(id, &image), 0);
        return image;
    }
    void* grab() const
    {
        void* image = nullptr;
        EXPECT_EQ(imgGrabSetup(id, 1), 0);
        EXPECT_EQ(imgGrab(id, &image, 1), 0);
        EXPECT_EQ(imgSessionStopAcquisition(id), 0);
        return image;
    }
    i32 runSequence(std::array<void*, 3>& images) const
    {
        const u32 skipCounts[3] = {};
        return imgSequenceSetup(id, 3, images.data(), skipCounts, 1, 0);
    }
    void* sequence() const
    {
        std::array<void*, 3> images{};
        EXPECT_EQ(runSequence(images), 0);
        return images[1];
    }

    // Tries to snap an image while the camera is silent.
    void failToSnap() const
    {
        simulator::setCamera({.silent = true});
        set({{IMG_ATTR_FRAMEWAIT_MSEC, 1u}});
        void* image = nullptr;
        EXPECT_LT(imgSnap(id, &image), 0);
        EXPECT_EQ(image, nullptr);
        simulator::setCamera({.framesPerSecond = 0});
        set({{IMG_ATTR_FRAMEWAIT_MSEC, 5000u}});
    }

    u32 bytes = 0;
};

} // namespace

TEST_F(ImageMemory, StaysValidDuringOtherCalls)
{
    const std::string file = scratchFolder() / "attributes";
    const struct {
        const char* name;
        std::function<void()> call;
    } calls[] = {
        {"a snap that fails", [&] { failToSnap(); }},
        {"a larger snap that fails",
         [&] {
             EXPECT_EQ(imgSessionSetROI(id, 0, 0, 200, 400), 0);
             failToSnap();
         }},
        {"a ring without an array", [&] { EXPECT_EQ(imgRingSetup(id, 2, nullptr, 0, 0), GRABIX_ERROR_NULL_POINTER); }},
        {"a refused attribute",
         [&] {
             EXPECT_EQ(imgSetAttribute2(id, IMG_ATTR_BITSPERPIXEL, 8), GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE);
             EXPECT_EQ(imgSessionStartAcquisition(id), 0); // the old setup can be started again
             EXPECT_EQ(imgSessionStopAcquisition(id), 0);
         }},
        {"another region", [&] { EXPECT_EQ(imgSessionSetROI(id, 0, 0, 16, 32), 0); }},
        {"a trigger",
         [&] {
             EXPECT_EQ(imgSessionTriggerConfigure2(id, GRABIX_SIGNAL_EXTERNAL, 0, 0, 5000, GRABIX_TRIGGER_BUFFER), 0);
             EXPECT_EQ(imgSessionTriggerClear(id), 0);
         }},
        {"the settings as a text",
         [&] {
             char* text = nullptr;
             EXPECT_EQ(imgStoreCameraConfigToString(id, &text), 0);
             EXPECT_EQ(imgLoadCameraConfigFromString(id, text), 0);
             EXPECT_EQ(imgDisposeBuffer(text), 0);
         }},
        {"an attribute file", [&] { EXPECT_EQ(grabixuWriteAttributes(id, file.c_str()), 0); }},
        {"a missing camera file", [&] { EXPECT_LT(imgChangeCameraFile(id, "/nowhere.qcf"), 0); }},
        {"a reset", [&] { EXPECT_EQ(imgInterfaceReset(id), 0); }},
    };
    const std::pair<const char*, std::function<void*()>> acquisitions[] = {
        {"snap", [&] { return snap(); }}, {"grab", [&] { return grab(); }}, {"sequence", [&] { return sequence(); }}};
    for (const u32 model : models)
        for (const auto& [acquisition, acquire] : acquisitions)
            for (const auto& [name, call] : calls) {
                SCOPED_TRACE(testing::Message() << std::hex << model << ", " << acquisition << ", " << name);
                openSmall(model);
                void* image = acquire();
                ASSERT_NE(image, nullptr);
                const Bytes before = contentOf(image);
                call();
                // The call with the refused attribute has started another acquisition, which fills the same buffer.
                EXPECT_TRUE(name == calls[3].name || contentOf(image) == before);
                EXPECT_EQ(imgSessionSetROI(id, 0, 0, 48, 64), 0);
                EXPECT_EQ(imgSnap(id, &image), 0);
                EXPECT_EQ(imgDisposeBuffer(image), 0);
            }
}

TEST_F(ImageMemory, IsReusedByTheNextSequence)
{
    const std::function<void()> disturbances[] = {
        [] {},
        [&] { snap(); },
        [&] { EXPECT_EQ(imgSessionSetROI(id, 8, 8, 48, 64), 0); },
        [&] { EXPECT_EQ(imgSessionTriggerClear(id), 0); },
        [&] { failToSnap(); },
    };
    for (const u32 model : models) {
        openSmall(model);
        std::array<void*, 3> images{}, before{};
        for (u32 round = 0; round < 10; ++round) {
            SCOPED_TRACE(testing::Message() << std::hex << model << ", round " << round);
            ASSERT_EQ(runSequence(images), 0);
            EXPECT_TRUE(round == 0 || images == before);
            EXPECT_EQ(contentOf(images[0]).size(), bytes);
            before = images;
            disturbances[round % std::size(disturbances)]();
        }
        // Pass NULL for the second buffer. The library must use the first one again, and allocate a new second one.
        images[1] = nullptr;
        ASSERT_EQ(runSequence(images), 0);
        EXPECT_EQ(images[0], before[0]);
        EXPECT_EQ(imgDisposeBuffer(images[2]), 0);
    }
}

TEST_F(ImageMemory, OutlivesAPortThatIsClosedWithoutFreeingIt)
{
    openSmall(rusel);
    u32 neighbor = 0; // keeps the board open, so that the port gets the same id again
    ASSERT_EQ(imgInterfaceOpen("boardIndex:0::1", &neighbor), 0);
    void* const image = snap();
    for (const u32 freeResources : {0, 1}) {
        EXPECT_EQ(imgClose(id, freeResources), 0);
        ASSERT_EQ(ModelTest::open(), 0);
    }
    EXPECT_EQ(imgDisposeBuffer(image), 0);
    EXPECT_EQ(imgClose(neighbor, 1), 0);
}

TEST_F(ImageMemory, NeverShowsOldContents)
{
    for (const u32 model : models) {
        openSmall(model);
        for (const u32 size : {bytes, 2 * bytes}) {
            void* used = nullptr;
            ASSERT_EQ(imgCreateBuffer(id, GRABIX_SYSTEM_MEMORY, size, &used), 0);
            std::memset(used, 0xAA, size);
            EXPECT_EQ(imgDisposeBuffer(used), 0);
        }
        void* waiting = nullptr;
        ASSERT_EQ(imgRingSetup(id, 1, &waiting, 0, 0), 0);
        EXPECT_TRUE(contentOf(waiting) == Bytes(bytes)) << std::hex << model;
        set({{IMG_ATTR_YOFF_BUFFER, get(IMG_ATTR_ROI_HEIGHT)}});
        EXPECT_TRUE(contentOf(snap()) == Bytes(bytes)) << std::hex << model;
    }
}

TEST_F(ImageMemory, IsRejectedAfterItWasFreed)
{
    const std::string file = scratchFolder() / "gone.png";
    // The kernel driver allocates the buffers of a Mivra, and the library those of a Rusel.
    for (const u32 model : {mivra, rusel}) {
        SCOPED_TRACE(testing::Message() << std::hex << model);
        open(model);
        void* freedImage = snap();
        EXPECT_EQ(imgClose(id, 1), 0);
        ASSERT_EQ(ModelTest::open(), 0);
        // New buffers are smaller, so they don't get the address of the freed one.
        ASSERT_EQ(imgSessionSetROI(id, 0, 0, 24, 32), 0);
        EXPECT_EQ(imgSnap(id, &freedImage), GRABIX_ERROR_BUFFER_NOT_CONFIGURED);
        EXPECT_EQ(imgRingSetup(id, 1, &freedImage, 0, 0), GRABIX_ERROR_BUFFER_NOT_CONFIGURED);
        if (model == rusel) {
            EXPECT_EQ(imgSessionSaveBufferEx(id, freedImage, file.c_str()), GRABIX_ERROR_BUFFER_NOT_CONFIGURED);
        }
        ASSERT_EQ(imgGrabSetup(id, 1), 0);
        EXPECT_EQ(imgGrab(id, &freedImage, 0), GRABIX_ERROR_BUFFER_NOT_CONFIGURED);
    }
}

TEST_F(ImageMemory, StaysUnchangedWhenCopiedOntoItself)
{
    openSmall(rusel);
    Bytes own(bytes);
    void* image = own.data();
    for (int i = 0; i < 5; ++i) {
        ASSERT_EQ(imgSnap(id, &image), 0);
        const Bytes before = own;
        EXPECT_EQ(imgSessionCopyBuffer(id, 0, image, 0), 0);
        EXPECT_TRUE(own == before);
    }
}

// The library checks the application's memory by letting the system allocate its pages in advance. This is impossible
// for the memory of a device, and also for secret memory, which replaces it here.
TEST_F(ImageMemory, CanBelongToADevice)
{
    openSmall(rusel);
    const int file = static_cast<int>(syscall(SYS_memfd_secret, 0));
    if (file < 0 || ftruncate(file, bytes) != 0) GTEST_SKIP() << "This system has no such memory.";
    void* screen = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    void* readOnly = mmap(nullptr, bytes, PROT_READ, MAP_SHARED, file, 0);
    ASSERT_EQ(imgGrabSetup(id, 1), 0);
    EXPECT_EQ(imgGrab(id, &screen, 1), 0);
    EXPECT_EQ(imgGrab(id, &readOnly, 1), GRABIX_ERROR_BUFFER_NOT_CONFIGURED);
    EXPECT_EQ(imgSessionStopAcquisition(id), 0);
    EXPECT_EQ(imgSessionCopyBufferByNumber(id, GRABIX_LAST_BUFFER, screen, 0, nullptr, nullptr), 0);
    void* copy = nullptr;
    EXPECT_EQ(imgGrab(id, &copy, 0), 0);
    EXPECT_TRUE(contentOf(screen) == contentOf(copy));
    for (void* const mapping : {screen, readOnly}) munmap(mapping, bytes);
    close(file);
}

TEST_F(ImageMemory, CannotBeAccessedOnTheBoard)
{
    const std::string file = scratchFolder() / "onboard.png";
    openSmall(hesk);
    void *onboard = nullptr, *image = nullptr;
    ASSERT_EQ(imgCreateBuffer(id, GRABIX_ONBOARD_MEMORY, 0, &onboard), 0);
    ASSERT_EQ(imgRingSetup(id, 1, &onboard, 0, 1), 0);
    EXPECT_EQ(imgGrab(id, &image, 1), 0);
    EXPECT_EQ(imgGrab(id, &onboard, 1), GRABIX_ERROR_ONBOARD_MEMORY_CONFIGURATION);
    EXPECT_EQ(imgSessionCopyBuffer(id, 0, onboard, 0), GRABIX_ERROR_ONBOARD_MEMORY_CONFIGURATION);
    EXPECT_EQ(imgSessionStopAcquisition(id), 0);
    EXPECT_EQ(imgSessionSaveBufferEx(id, onboard, file.c_str()), GRABIX_ERROR_ONBOARD_MEMORY_CONFIGURATION);
}

// When an onboard image is copied, the board first transfers it to the address from imgPreparePhysicalTransfer().
TEST_F(ImageMemory, StaysAllocatedWhileTheBoardCopiesToIt)
{
    openSmall(hesk);
    void *onboard = nullptr, *transferBuffer = nullptr;
    ASSERT_EQ(imgCreateBuffer(id, GRABIX_ONBOARD_MEMORY, 0, &onboard), 0);
    ASSERT_EQ(imgCreateBuffer(id, GRABIX_SYSTEM_MEMORY, 0, &transferBuffer), 0);
    ASSERT_EQ(imgPreparePhysicalTransfer(id, reinterpret_cast<u64>(transferBuffer)), 0);
    set({{IMG_ATTR_COPY_TO_PHYS, 0u}});
    ASSERT_EQ(imgRingSetup(id, 1, &onboard, 0, 1), 0);
    EXPECT_EQ(imgDisposeBuffer(transferBuffer), 0);
    Bytes copy(bytes);
    EXPECT_EQ(imgSessionCopyBuffer(id, 0, copy.data(), 1), 0);
    EXPECT_TRUE(copy != Bytes(bytes));
}

// The application computes the size of its buffer from the region, so images must never be larger than the region.
TEST_F(ImageMemory, IsNeverFilledWithImagesLargerThanTheRegion)
{
    for (const u32 model : models) {
        openSmall(model);
        ASSERT_EQ(imgGrabSetup(id, 0), 0);
        EXPECT_EQ(imgSessionSetROI(id, 0, 0, 48, 64), 0); // the same region as before
        EXPECT_EQ(imgSessionStartAcquisition(id), 0);
        EXPECT_EQ(imgSessionStopAcquisition(id), 0);

        ASSERT_EQ(imgGrabSetup(id, 0), 0);
        EXPECT_EQ(imgSessionConfigureROI(id, 0, 0, 24, 32), 0);
        EXPECT_EQ(get(IMG_ATTR_ROI_WIDTH), 32u);
        EXPECT_LT(imgSessionStartAcquisition(id), 0);
        ASSERT_EQ(imgGrabSetup(id, 1), 0);
        EXPECT_EQ(get(IMG_ATTR_ROI_HEIGHT), 24u);

        // A region that is set to the whole window stays as it is, even if the window then becomes larger.
        open(model);
        const u32 width = get(IMG_ATTR_ACQWINDOW_WIDTH) / 8 * 4;
        set({{IMG_ATTR_ACQWINDOW_WIDTH, width}});
        ASSERT_EQ(imgGrabSetup(id, 0), 0);
        set({{IMG_ATTR_ROI_WIDTH, width}});
        EXPECT_EQ(grabixuChangeExecutionState(id, GRABIX_STATE_CAMERA_INITIALIZED), 0);
        set({{IMG_ATTR_ACQWINDOW_WIDTH, 2 * width}});
        EXPECT_EQ(get(IMG_ATTR_ROI_WIDTH), width);
    }
}
