// Several threads, and the commands of a camera file, that use the same serial port.
#include <future>

#include "tests/support/camera_test.h"

namespace {

constexpr u32 endless = 0xFFFFFFFF;

class SerialPortThreads : public CameraDescriptionTest {
protected:
    SerialPortThreads()
    {
        tell(imgSetAttributeFromVoidPtr, IMG_ATTR_SERIAL_TERM_STRING, "\\r");
        const u32 action = ask(grabixuCameraActionSerialCreate, GRABIX_DEFAULT_ACTIONS);
        tell(grabixuCameraActionSerialSetCommand, GRABIX_DEFAULT_ACTIONS, action, "E0\\r", 4);
        tell(grabixuCameraActionSerialSetResponse, GRABIX_DEFAULT_ACTIONS, action, "OK\\r", 4);
        goTo(GRABIX_STATE_CAMERA_INITIALIZED);
    }

    i32 write(const std::string& text, u32 milliseconds = 20'000) const
    {
        u32 size = static_cast<u32>(text.size());
        return imgSessionSerialWrite(session, reinterpret_cast<const u8*>(text.data()), &size, milliseconds);
    }

    struct Answer {
        i32 status;
        std::string text;
    };
    Answer read(u32 milliseconds) const
    {
        std::string text(100, '\0');
        u32 size = static_cast<u32>(text.size());
        const i32 status = imgSessionSerialRead(session, reinterpret_cast<u8*>(text.data()), &size, milliseconds);
        return {status, text.substr(0, size)};
    }
};

} // namespace

// The answer arrives in two parts. Between them, the camera file's command is sent and answered.
TEST_F(SerialPortThreads, DoNotReceiveAnswersToCameraFileCommands)
{
    setCamera({.framesPerSecond = 0, .serialAnswers = {{"ID?\r", "Cha"}, {"E0\r", "OK\r"}, {"GO\r", "rt\r"}}});
    auto listener = std::async(std::launch::async, [&] { return read(endless); });
    EXPECT_EQ(write("ID?\r"), 0);
    while (get(IMG_ATTR_SERIAL_NUM_BYTES_RECEIVED) > 0) std::this_thread::yield();
    EXPECT_EQ(snapAndGetSerialBytes(session), "E0\r");
    EXPECT_EQ(write("GO\r"), 0);
    const Answer answer = listener.get();
    EXPECT_EQ(answer.status, 0);
    EXPECT_EQ(answer.text, "Chart\r");
}

TEST_F(SerialPortThreads, TimeOutEvenWhileTheyWaitForTheirTurn)
{
    setCamera({.framesPerSecond = 0, .serialWriteSize = 0});
    auto listener = std::async(std::launch::async, [&] { return read(endless).status; });
    auto writer = std::async(std::launch::async, [&] { return write("ID?\r", endless); });
    for (auto* waiting : {&listener, &writer})
        EXPECT_EQ(waiting->wait_for(std::chrono::milliseconds(20)), std::future_status::timeout);
    EXPECT_EQ(read(10).status, GRABIX_ERROR_SERIAL_READ_TIMEOUT);
    EXPECT_EQ(write("GO\r", 10), GRABIX_ERROR_SERIAL_WRITE_TIMEOUT);
    EXPECT_EQ(imgInterfaceReset(board), 0);
    EXPECT_EQ(listener.get(), GRABIX_ERROR_SERIAL_READ_TIMEOUT);
    EXPECT_EQ(writer.get(), GRABIX_ERROR_SERIAL_WRITE_TIMEOUT);
}
