// A pulse waits for a delay after its gate, and then makes a line active for a width. The process knows it by an id; a
// unit that it is started on owns the hardware that makes it.
//
// A board's lock comes first. Those of the registry and of a pulse are held for a moment, and never together.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "runtime/status.h"

struct PulseParameters {
    struct Signal {
        u32 type; // a GRABIX_SIGNAL_
        u32 line; // or a status signal
        bool high;
    };
    u32 timebase;
    u32 delay, width; // ticks
    Signal gate, output;
    u32 mode;
};

// Seconds as ticks of the finest timebase that can count both.
void secondsToPulseTicks(double delay, double width, u32& delayTicks, u32& widthTicks, u32& timebase, Status& status);

// What the process knows of a pulse. Any thread may use it.
class Pulse {
public:
    // Who ends it: its creator alone, or also the close of the last unit that it runs on.
    enum class Disposal { byCaller, withSession };

    // The id of a new pulse in the registry; 0 when it is refused.
    static u32 create(const PulseParameters& parameters, Disposal disposal, Status& status);
    Pulse(u64 number, const PulseParameters& parameters, Disposal disposal);

    u32 id() const;
    PulseParameters parameters() const;
    std::vector<u32> units() const; // the interface ids of those that it runs on
    void markDisposed();            // from now on it starts on no unit, also for those who have found it already

private:
    friend class PulseList;

    void setDelayWidth(u32 delay, u32 width);
    void addUnit(u32 unit, Status& status);
    void removeUnit(u32 unit);
    bool disposeIfSessionless();

    const u64 number_; // in the order of creation
    const Disposal disposal_;
    mutable std::mutex mutex_;
    PulseParameters parameters_;
    std::vector<u32> units_;
    bool disposed_ = false;
};

// The pulses of the process by their ids.
class PulseRegistry {
public:
    static PulseRegistry& get();

    void add(std::shared_ptr<Pulse> pulse);
    std::shared_ptr<Pulse> find(u32 id) const;
    void remove(const Pulse& pulse);

private:
    mutable std::mutex mutex_;
    std::map<u32, std::shared_ptr<Pulse>> pulses_;
};

// The hardware that makes a pulse for one unit, for as long as this object lives.
class PulseImp {
public:
    PulseImp() = default;
    PulseImp(const PulseImp&) = delete;
    virtual ~PulseImp() = default;

    virtual void onAcquisitionStart(Status&) {}
    virtual void onAcquisitionStop(Status&) {}
    virtual void setDelayWidth(u32, u32, Status& status) { status.fail(GRABIX_ERROR_CANNOT_PERFORM); }
};

// The pulses that run on one unit. Guarded by the board's lock.
class PulseList {
public:
    explicit PulseList(u32 interfaceId) : unit_(interfaceId) {}
    PulseList(const PulseList&) = delete;
    ~PulseList() { detachSession(); }

    // Nothing happens to a pulse that runs here already.
    using CreateImp = std::function<std::unique_ptr<PulseImp>(const PulseParameters&, Status&)>;
    void attach(const std::shared_ptr<Pulse>& pulse, const CreateImp& createImp, Status& status);
    void detach(Pulse& pulse);
    void detachSession(); // all, for the unit closes

    // Also of a pulse that doesn't run here, for its next start.
    void setDelayWidth(Pulse& pulse, u32 delay, u32 width, Status& status);

    void notifyAcquisitionStart(Status& status) { notify(&PulseImp::onAcquisitionStart, status); }
    void notifyAcquisitionStop(Status& status) { notify(&PulseImp::onAcquisitionStop, status); }

private:
    struct Running {
        std::shared_ptr<Pulse> pulse;
        std::unique_ptr<PulseImp> imp;
    };
    void notify(void (PulseImp::*notice)(Status&), Status& status);

    const u32 unit_;
    std::map<u64, Running> running_; // by the pulse's number
};
