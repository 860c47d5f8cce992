// The serial line of a camera. If the library writes a request from CameraSettings::serialAnswers, the answer arrives
// after its delay. All functions are called with the board's lock held.
#pragma once

#include <chrono>
#include <map>
#include <string>

#include "simulator/control.h"
#include "simulator/interrupts.h"

namespace simulator {

class SerialPort {
public:
    SerialPort(Interrupts& interrupts, const CameraSettings& camera) : interrupts_(interrupts), camera_(camera) {}

    u32 open(); // returns the number of a new instance
    void close(u32 instance) { instances_.erase(instance); }
    bool isOpen() const { return !instances_.empty(); }
    void attach(u32 instance, u64 readable, u64 written, u64 writable); // handles of events that the library waits for
    void detach(u32 instance) { instances_[instance] = {}; }
    void closeAll(); // also discards all bytes

    u32 read(void* bytes, u32 count);
    u32 write(const void* bytes, u32 count);
    void flush();
    u32 waiting() const { return static_cast<u32>(received_.size()); } // the number of bytes that can be read

private:
    using Clock = std::chrono::steady_clock;

    void receive(const std::string& bytes);
    void updateReadable() const;
    void answerLater(Clock::time_point due, const std::string& bytes);
    void run();

    Interrupts& interrupts_;
    const CameraSettings& camera_;
    u32 lastInstance_ = 0;
    struct Events {
        u64 readable, written, writable; // 0 while the library doesn't wait for them
    };
    std::map<u32, Events> instances_; // all open instances, by their numbers
    std::string received_, sent_;

    std::multimap<Clock::time_point, std::string> due_;
    bool running_ = false; // a thread runs, which delivers delayed answers
};

} // namespace simulator
