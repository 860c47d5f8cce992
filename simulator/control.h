// How a program directs the simulated boards and looks at what the library asked of them. Link the target grabixk; call
// from any thread, before or while boards are open. For one slow camera on another board:
//
//     simulator::BoardDescription board = simulator::describeModel(0x6022);
//     board.cameras[0].framesPerSecond = 5;
//     simulator::setBoards({board});
//
// Such a program should have a GRABIX_PARAMETERS of its own in its environment. In that new folder this board is img0.
// Where the default boards were before it is img2, but a board with another serial number may take the name and the
// interface file of one that is away.
//
// models.cpp has the models, and the boards that are there when nobody says anything. The size and depth of the image
// are settings of the library's session: a camera sends what the board is set up for. What it shows is in picture.h.
// Every process has boards of its own, which end with it.
#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <cstddef>
#include <cstring>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "protocol/records.h"
#include "simulator/picture.h"

namespace simulator {

// ---- What there is ------------------------------------------------------------------------------------------------

// What a camera sends back on its serial line once what it was sent ends with the request. Several answers to one
// request arrive one by one.
struct SerialAnswer {
    std::string request, answer;
    std::chrono::milliseconds delay{0};
};

enum CameraError : u32 {
    videoLost = 0,
    fifoOverflow = 1,
    deviceTooHot = 2,
    cameraTooFast = 3,
    abnormalLightingLoad = 4,
    unhealthyBoard = 5,
    powerOvercurrent = 6,
};

struct CameraSettings {
    // The first comes at once. 0: as fast as the board takes them, so that none is lost. With any other number a smart
    // camera runs at the rate that its session sets.
    double framesPerSecond = 100;
    bool silent = false;              // no video: no frame ever comes
    u32 lines = 0xFFFFFFFF;           // of each frame, where the height may vary
    u8 darkest = 0, brightest = 255;  // what the chart's black and white come as, from the next setup on
    std::set<u32> lostFrames;         // counted from 0 at each start
    std::optional<CameraError> error; // ends the acquisition in place of the frame errorFrame
    u32 errorFrame = 0;
    u32 firstBuffer = 0; // number of an acquisition's first buffer, to be near the end of the 28 bits
    i32 powerFault = 0;  // one of GRABIX_ERROR_POCL_...
    std::vector<SerialAnswer> serialAnswers;
    u32 serialWriteSize = 0xFFFFFFFF; // bytes that the port takes at once
};

struct BoardDescription {
    BoardInfo info;
    bool extendedIO = true;
    u32 onboardMemory = 0;
    CapabilityTable capabilities;
    std::array<i32, 2> temperatures = {41, 52}; // bus chip, FPGA
    u32 health = 0;
    u32 powerStatus = 0;
    u32 missedLineTriggers = 0;
    std::array<u32, 3> pciLocation = {1, 0, 0}; // bus, device, function
    struct Register {
        u32 window, offset, value;
    };
    std::vector<Register> registers; // others hold 0
    std::array<CameraSettings, 2> cameras;
};

// A board of one of the 16 models, by its type code, as it comes by default. Smart cameras have the codes 0x61n2, and
// a lighting controller from n = 4 on.
SIMULATOR_API BoardDescription describeModel(u32 typeCode);

// One of each model: a Rusel board first, the other third-generation grabbers behind it, then the second generation,
// and last the smart camera.
SIMULATOR_API std::vector<BoardDescription> defaultBoards();

// Boards are told apart by their serial numbers: one that is open stays open and changes in place.
SIMULATOR_API void setBoards(const std::vector<BoardDescription>& boards,
                             const std::vector<std::array<u32, 2>>& failedDevices = {});

// As when the driver was loaded: the default boards, their interface files not yet looked at; nothing fails, nothing is
// traced.
SIMULATOR_API void reset();

// ---- What happens -------------------------------------------------------------------------------------------------

SIMULATOR_API void setCamera(const CameraSettings& settings, u32 board = 0, u32 channel = 0);

// Changes a trigger line that the board does not drive, after so many transitions; more than 255 between two looks
// count as an overflow.
SIMULATOR_API void setLine(LineKind kind, u32 line, bool high, u32 transitions = 1, u32 board = 0);
SIMULATOR_API void setEncoderPosition(u64 position, u32 board = 0);

// The nth next request with this number fails.
SIMULATOR_API void failRequest(u32 id, i32 status, u32 nth = 1);

// ---- What the library asked ---------------------------------------------------------------------------------------

struct TracedRequest {
    u32 id = 0;
    i32 status = 0;                              // that it came with
    std::vector<u64> arguments;                  // the board's handle first, where there is one
    std::vector<std::vector<std::byte>> records; // copies of the blocks that the arguments named

    template <class T>
    T record(std::size_t index = 0) const
    {
        T copy{};
        std::memcpy(&copy, records.at(index).data(), std::min(sizeof copy, records.at(index).size()));
        return copy;
    }
};

SIMULATOR_API void startTrace();
SIMULATOR_API std::vector<TracedRequest> takeTrace(); // ends it

} // namespace simulator
