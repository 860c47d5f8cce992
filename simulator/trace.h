// Records a request for tests, with copies of the records and memory blocks that its arguments refer to. If a record
// refers to a memory block, the copy of the block follows.
#pragma once

#include <type_traits>

#include "platform/text.h"
#include "protocol/requests.h"
#include "simulator/control.h"
#include "simulator/memory.h"

namespace simulator {

class Tracer {
public:
    template <class Request>
    static TracedRequest trace(const void* record, i32 status)
    {
        Tracer tracer{{Request::id, status, {}, {}}};
        std::apply([&](auto... arguments) { (tracer.note(arguments), ...); }, Request::unpack(record));
        tracer.noteUntyped();
        return std::move(tracer.traced_);
    }

private:
    explicit Tracer(TracedRequest traced) : traced_(std::move(traced)) {}

    template <class Argument>
    void note(Argument argument)
    {
        if constexpr (std::is_pointer_v<Argument>) {
            traced_.arguments.push_back(reinterpret_cast<u64>(argument));
            if constexpr (std::is_class_v<std::remove_pointer_t<Argument>>) noteRecord(argument);
            if constexpr (std::is_same_v<Argument, const wchar_t*>) {
                const std::string text = toUtf8(argument);
                keep(text.data(), text.size());
            }
        } else {
            traced_.arguments.push_back(static_cast<u64>(argument));
        }
    }

    template <class Record>
    void noteRecord(const Record* record)
    {
        if (!record) return;
        keep(record, sizeof *record);
        if constexpr (std::is_same_v<Record, BufferListDescriptorBlock>) keepBlock(record->elements);
        if constexpr (std::is_same_v<Record, AcquisitionSetupRecord>) keepBlock(record->triggers);
        if constexpr (std::is_same_v<Record, FrontEndBlock>) {
            keepBlock(record->chromaFilter);
            keepBlock(record->lookupTable);
        }
        if constexpr (std::is_same_v<Record, PGSetupBlock>) keepBlock(record->waveform);
    }

    void keep(const void* bytes, std::size_t size)
    {
        const auto* begin = static_cast<const std::byte*>(bytes);
        traced_.records.emplace_back(begin, begin + size);
    }
    void keepBlock(u32 reference);
    void noteUntyped(); // copies memory that the types of the arguments don't reveal

    TracedRequest traced_;
};

} // namespace simulator
