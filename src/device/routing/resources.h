// A second-generation board is wired from numbered parts: counters, pins, event slots, lines. Nobody picks a number.
// A user makes resources on their manager, says how they hang together and puts them into a set; the set finds numbers
// that suit everybody, and tells the kernel driver. All of it is guarded by the board's lock.
#pragma once

#include <memory>
#include <vector>

#include "runtime/status.h"

class ResourceManager;

// A manager's search goes in this order.
enum class ResourceType {
    counter,
    intTrig,
    pin,
    extTrig,
    synlinkLine,
    timebase,
    logicLevel,
    triggerPin,
    event,
    internalSignal,
};

// Every resource that exists keeps a number free, whether it is allocated or not. So drop what isn't needed.
class ResourceImp {
public:
    ResourceImp(const ResourceImp&) = delete;
    virtual ~ResourceImp() = default;

    ResourceType getType() const { return type_; }
    u32 getValue() const { return value_; } // its number, which may change until it is open
    bool isOpen() const { return opens_ != 0; }
    bool isReserved() const { return reservations_ != 0; }

    template <class Kind>
    const Kind* as() const // none for another kind
    {
        return type_ == Kind::type ? static_cast<const Kind*>(this) : nullptr;
    }

protected:
    ResourceImp(ResourceType type, ResourceManager& manager) : type_(type), manager_(&manager) {}
    ResourceImp(ResourceType type, u32 value) : type_(type), value_(value) {}
    u32 device() const;

private:
    friend class ResourceManager;
    friend class ResourceSet;

    // A rule between two kinds lives in the later one.
    virtual std::vector<u32> getCandidates() const { return {}; } // the best first
    virtual bool conflictsWith(const ResourceImp& /*earlier*/) const { return false; }

    // For the first set and the last, while the resource doesn't count as open or reserved. One that fails leaves
    // nothing behind.
    virtual void open(Status&) {}
    virtual void close() {}
    virtual void reserve(Status&) {}
    virtual void unreserve(Status&) {}

    const ResourceType type_;
    ResourceManager* const manager_ = nullptr;
    u32 value_ = 0xFFFFFFFF;
    u32 opens_ = 0;
    u32 reservations_ = 0;
};

using ResourceHandle = std::shared_ptr<ResourceImp>;

// A signal that any number of users can listen to. It needs no manager and no set.
class FixedResourceImp final : public ResourceImp {
public:
    FixedResourceImp(ResourceType type, u32 value) : ResourceImp(type, value) {}
};

// Knows the resources that compete with each other. It must outlive their sets.
class ResourceManager {
public:
    explicit ResourceManager(u32 device) : device_(device) {}
    ResourceManager(const ResourceManager&) = delete;
    u32 device() const { return device_; }

    // Gives every resource a number. Those that are open keep theirs.
    void assignValues(Status& status);

    template <class Kind, class Predicate>
    u32 count(Predicate matches) const
    {
        u32 found = 0;
        for (const auto& entry : resources_)
            if (const ResourceHandle resource = entry.lock())
                if (const Kind* kind = resource->as<Kind>()) found += matches(*kind);
        return found;
    }

protected:
    ~ResourceManager() = default;

    template <class Kind, class... Arguments>
    std::shared_ptr<Kind> create(Arguments&&... arguments)
    {
        auto resource = std::make_shared<Kind>(std::forward<Arguments>(arguments)...);
        add(resource);
        return resource;
    }

private:
    class Search;
    void add(const ResourceHandle& resource);

    const u32 device_;
    std::vector<std::weak_ptr<ResourceImp>> resources_; // by type, then by age
};

// Holds resources of any kind for one user, and gives them back at its end. It takes them in the order that the
// hardware needs: counters and internal triggers, the chip's external triggers, pins, the chip's Synlink lines, trigger
// lines, events; each group in the order of adding. It gives them back in reverse.
class ResourceSet {
public:
    ResourceSet() = default;
    ResourceSet(ResourceSet&&) noexcept = default;
    ResourceSet& operator=(ResourceSet&& other) noexcept;
    ~ResourceSet();

    template <class Kind>
    std::shared_ptr<Kind> add(std::shared_ptr<Kind> resource)
    {
        insert(resource);
        return resource;
    }

    // These two take what the set hasn't taken yet, and do nothing after an error.
    void allocate(Status& status); // fixes the numbers; when it fails, nothing is allocated
    void reserve(Status& status);  // allocates, and tells the driver; when that fails, nothing is reserved
    bool isReserved() const;

    // These run after an error too.
    void release(Status& status); // the numbers stay
    void clear(Status& status);   // releases, and lets everything go

private:
    struct Entry {
        ResourceHandle resource;
        bool opened = false;
        bool reserved = false;
    };
    void insert(ResourceHandle resource);
    void deallocate(Status& status);

    std::vector<Entry> entries_;
};
