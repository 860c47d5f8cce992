// A buffer list tells an acquisition unit where its images go: each element names a buffer and what comes after it.
// Lists have an id for applications and live as long as somebody refers to them.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <set>
#include <vector>

#include "device/buffers/driver_buffers.h"
#include "protocol/records.h"
#include "runtime/status.h"

class AttributeOwner;

enum BufferCommand : u32 {
    nextBuffer = 1,
    loopToFirst = 2,
    endOfList = 8,
    // Any other command leaves the element out: 16 in a new one.
};

class BufList {
public:
    explicit BufList(u32 elementCount);
    ~BufList(); // frees the buffers that it owns
    BufList(const BufList&) = delete;

    // The registered list with that id, or none.
    static std::shared_ptr<BufList> reference(u32 id);
    // Serves a unit that has no list of its own. Its one element is never counted.
    static std::shared_ptr<BufList> defaultList();

    u32 getId() const { return id_; }
    u32 getNumElements() const { return static_cast<u32>(elements_.size()); }

    // The interface id of the unit that took the list last, 0 for none.
    u32 ownerId() const { return ownerId_; }
    void setOwnerId(u32 id)
    {
        const std::lock_guard lock(taking_);
        ownerId_ = id;
    }
    // As long as this is held no unit takes the list. Its holder waits for no board.
    std::unique_lock<std::mutex> keepFromUnits() const { return std::unique_lock(taking_); }
    void dropOwnerId(u32 id) { ownerId_.compare_exchange_strong(id, 0); } // unless another has taken it since

    u32 bufferSize() const { return bufferSize_; }
    void setBufferSize(u32 size) { bufferSize_ = size; }

    // An element as it stands, or changed under the list's lock. Beyond the last: GRABIX_ERROR_BAD_BUFFER_INDEX.
    BufferListElement element(u32 index, Status& status) const;
    template <class Change>
    void changeElement(u32 index, Status& status, Change change)
    {
        const std::lock_guard lock(mutex_);
        if (index >= elements_.size()) return status.fail(GRABIX_ERROR_BAD_BUFFER_INDEX);
        change(elements_[index]);
        holdMemory(index);
    }

    // Memory of another owner that an element names. It stays as long as the list, and must hold the list's buffer
    // size.
    struct LentMemory {
        std::shared_ptr<const void> owner;
        u64 address = 0, size = 0;
    };
    void borrowMemory(u32 index, LentMemory memory);

    // Takes from the list the buffers that it owns. Those that are wanted go over to the set of taken ones, and are the
    // caller's now; the others are freed. Needs no memory.
    void takeOwnedBuffers(std::set<u64>& wanted, std::set<u64>& taken);

    // Ends the registration. To free the buffers, the list comes to own those of all its elements: they go with it.
    void dispose(ImageBuffers buffers);

    // Is the list fit for the unit? Also counts the elements that take part.
    void validate(const AttributeOwner& unit, const BoardInfo& board, Status& status);
    u32 getCountedElements() const;

    // The counted element with that position as an index into the list.
    u32 indexOfCountedElement(u32 position, Status& status) const;

    // What validation found and the elements, for the kernel driver. The memory has room for all elements.
    void copyTo(BufferListDescriptorBlock& block, void* elements) const;

    bool hasLoop() const;
    bool hasDeviceFrame() const;

private:
    struct Limits;
    void holdMemory(u32 index);
    void checkAddress(u32 index, const Limits& limits, Status& status) const;

    const u32 id_;
    mutable std::mutex taking_;
    std::atomic<u32> ownerId_{0};
    std::atomic<u32> bufferSize_{0};

    mutable std::mutex mutex_; // guards all below
    std::vector<BufferListElement> elements_;
    // What each names of the library's buffers, which may be disposed of, or their unit closed, before the list goes.
    struct Memory {
        DriverBufferRef image, owned;
        LentMemory lent;
    };
    std::vector<Memory> memory_;
    u32 countedElements_ = 0;
    bool loops_ = false;
    bool channelsDiffer_ = false;
    bool skipOnExtract_ = false;
};

using BufListRef = std::shared_ptr<BufList>;

// Makes and registers a list. 0 on failure.
u32 createBufList(u32 elementCount, Status& status);
