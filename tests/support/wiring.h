// Describes the requests that wire a second-generation board as lines of text, for example "line1 from counter3". The
// parts have these names:
// - `counter`, `pin` and `synlink` belong to the timing chip. `int` and `ext` are its internal and external triggers.
// - `slot` is an event slot, `line` an external line of the board, and `signal` a signal inside the board.
// - `feed` is the signal that the board passes to the `ext` with the same number.
// - `watch` makes the driver report the edges of an external line, and `frameStart` the start of each frame.
#pragma once

#include <set>
#include <sstream>

#include "protocol/requests.h"
#include "simulator/control.h"
#include "tests/support/members.h"

using Wiring = std::vector<std::string>;

inline std::ostream& operator<<(std::ostream& out, const OzuSignal& signal)
{
    constexpr const char* kinds[] = {"", "pin", "synlink", "int", "", "ext", "counter", "timebase", "level"};
    return signal.kind == OzuSignal::none && signal.value == 0 ? out << "-" : out << kinds[signal.kind] << signal.value;
}

inline std::string describeCounter(const OzuCounterRecord& record)
{
    std::ostringstream out;
    out << "counter" << record.counter << " loads " << record.loadA << ' ' << record.loadB << " inputs";
    for (u32 input = 0; input < ozuCounterInputs; ++input) out << ' ' << record.input(OzuCounterInput(input));
    return out.str();
}

// Returns the settings of a counter that describeCounter() leaves out, with the names of the members.
inline std::string describeOtherSettings(const OzuCounterRecord& record)
{
    return DESCRIBE(record.sourcePolarity, record.gatePolarity, record.outputPolarity, record.mode, record.word3,
                    record.word5, record.word6, record.word10, record.word11, record.padding85, record.word12,
                    record.word13, record.padding93, record.word14, record.release, record.word15, record.padding102,
                    record.word16);
}

// Returns an empty text if the request wires nothing.
inline std::string describeWiring(const simulator::TracedRequest& request)
{
    std::ostringstream out;
    const auto from = [&](const OzuSignal& source) -> std::ostream& {
        return source.kind == OzuSignal::none ? out << " off" : out << " from " << source;
    };
    switch (request.id) {
    case kernelOzuCounterResource.id: {
        const auto record = request.record<OzuCounterRecord>();
        if (!record.release) return describeCounter(record);
        out << "counter" << record.counter << " off";
        break;
    }
    case kernelStartOzuCounter.id: out << "counter" << request.record<OzuCounterRecord>().counter << " armed"; break;
    case kernelOzuIntTrigResource.id: {
        const auto record = request.record<OzuIntTrigRecord>();
        out << "int" << record.line;
        from(record.source) << (record.controlWord == ozuInverted ? " inverted" : "");
        break;
    }
    case kernelOzuExtTrigResource.id:
    case kernelOzuSynlinkLineResource.id: {
        const auto record = request.record<OzuLineRecord>();
        out << (request.id == kernelOzuExtTrigResource.id ? "ext" : "synlink") << record.line;
        from(record.source);
        break;
    }
    case kernelOzuPinResource.id: {
        const auto pins = request.record<OzuPinBlock>();
        for (u32 pin = 0; pin < ozuPins; ++pin)
            if (pins[pin].selected)
                out << "pin" << pin << (pins[pin].mode ? " mode " + std::to_string(pins[pin].mode) : " off");
        break;
    }
    case kernelEventResource.id: {
        constexpr const char* kinds[] = {"", "signal", "line", "ext", "pin"};
        const auto record = request.record<EventRecord>();
        out << "slot" << record.slot;
        if (record.updatesSource && record.sourceKind == EventRecord::none) return out.str() + " off";
        if (record.updatesSource) out << " from " << kinds[record.sourceKind] << record.sourceValue;
        if (record.updatesPin) out << " to " << OzuSignal{OzuSignal::Kind(record.hasPin), record.pin};
        break;
    }
    case kernelExtTrigPinResource.id: {
        constexpr const char* kinds[] = {"", "slot", "counter"};
        const auto record = request.record<TriggerConnectionRecord>();
        out << (record.lineType == TriggerConnectionRecord::externalLine ? "line" : "feed") << record.line;
        if (!record.polarity) out << " low";
        if (record.sourceKind == TriggerConnectionRecord::none) return out.str() + " off";
        out << " from " << kinds[record.sourceKind] << record.sourceValue;
        break;
    }
    case kernelReserveExtTriggerLine.id:
        out << "watch" << request.arguments[1] << " slot" << request.arguments[2];
        break;
    case kernelReleaseExtTriggerLine.id: out << "watch" << request.arguments[1] << " off"; break;
    case kernelReserveAcquisitionResources.id: out << "frameStart slot" << request.arguments[2]; break;
    case kernelReleaseAcquisitionResources.id: out << "frameStart off"; break;
    }
    return out.str();
}

inline Wiring wiringOf(const std::vector<simulator::TracedRequest>& trace)
{
    Wiring wiring;
    for (const simulator::TracedRequest& request : trace)
        if (std::string line = describeWiring(request); !line.empty()) wiring.push_back(std::move(line));
    return wiring;
}

// Returns the wiring since the recording began, and starts a new recording.
inline Wiring takeWiring()
{
    const Wiring wiring = wiringOf(simulator::takeTrace());
    simulator::startTrace();
    return wiring;
}

inline std::set<std::string> partsLeftInUse(const Wiring& wiring)
{
    std::set<std::string> parts;
    for (const std::string& line : wiring) {
        const std::string part = line.substr(0, line.find(' '));
        if (line.ends_with(" off"))
            parts.erase(part);
        else
            parts.insert(part);
    }
    return parts;
}
