// Tests which numbers the routing resources get, and which requests the kernel driver receives for them.
#include <gtest/gtest.h>

#include "device/routing/trigger_line_reservation.h"
#include "runtime/kernel_channel.h"
#include "tests/support/wiring.h"

namespace {

u32 openMivra()
{
    const simulator::BoardDescription board = simulator::describeModel(0x6021);
    simulator::reset();
    simulator::setBoards({board});
    Status status;
    u32 device = 0;
    u8 firstOpen = 0;
    kernelOpenDevice(board.info.serialNumber, 0, &device, &firstOpen, status);
    EXPECT_EQ(status.code(), 0);
    simulator::startTrace();
    return device;
}

class Routing : public testing::Test {
protected:
    ~Routing() override
    {
        EXPECT_EQ(status.code(), 0);
        set.clear(status);
        kernelCloseDevice(chip.device(), status);
    }

    static i32 allocate(ResourceSet& set)
    {
        Status own;
        set.allocate(own);
        return own.code();
    }

    TriggerPinHandle drive(ResourceSet& into, LineKind kind, u32 line, ResourceHandle source, u32 polarity = 1)
    {
        const TriggerPinHandle driven = into.add(lines.createByLineId(kind, line, status));
        driven->setPolarity(polarity);
        driven->setDriveSource(std::move(source), status);
        return driven;
    }

    OzuResourceManager chip{openMivra()};
    EventResourceManager events{chip.device(), {.firstRange = 2, .secondRange = 8}};
    TriggerPinResourceManager lines{chip, events, {.external = 4, .synlink = 7}};
    ResourceSet set;
    Status status;
};

} // namespace

TEST_F(Routing, AllocatesCountersFromTheTopUntilNoneIsLeft)
{
    const OzuCounterHandle demanding = set.add(chip.createCounter());
    demanding->setConfiguration({.word10 = 1});
    std::vector<OzuCounterHandle> counters = {demanding};
    while (counters.size() < ozuCounters) counters.push_back(set.add(chip.createCounter()));
    ASSERT_EQ(allocate(set), 0);

    ResourceSet late;
    late.add(chip.createCounter());
    EXPECT_EQ(allocate(late), GRABIX_ERROR_NOT_ENOUGH_RESOURCES);
    std::vector<u32> numbers;
    for (const OzuCounterHandle& counter : counters) numbers.push_back(counter->getValue());
    EXPECT_EQ(numbers, (std::vector<u32>{3, 5, 4, 2, 1, 0}));
}

TEST_F(Routing, ChoosesCountersAndTriggersThatReachTheirPin)
{
    constexpr i32 none = -1;
    enum Use { output, gate, source, trigger };
    const struct {
        Use use;
        u32 pin;
        i32 number; // of the counter or the trigger
    } cases[] = {
        {output, 36, 0},  {output, 20, 4},  {output, 12, none}, {gate, 18, 5},
        {gate, 22, 4},    {gate, 10, 3},    {gate, 11, none},   {gate, 2, none},
        {source, 19, 5},  {source, 23, 4},  {source, 39, 3},    {source, 38, none},
        {trigger, 19, 3}, {trigger, 38, 6}, {trigger, 21, 0},   {trigger, 40, none},
    };
    const OzuIntTrigHandle holdsLine5 = chip.createIntTrig();
    holdsLine5->restrictToLine(5);
    for (const auto& c : cases) {
        ResourceSet own;
        const OzuPinHandle pin = own.add(chip.createPin(c.pin));
        const OzuCounterHandle counter = chip.createCounter();
        if (c.use == output) counter->setOutputPin(pin);
        if (c.use == gate) counter->setGate(pin, status);
        if (c.use == source) counter->setSource(pin, status);
        const ResourceHandle user = c.use == trigger ? ResourceHandle(chip.createIntTrig(pin)) : counter;
        EXPECT_EQ(allocate(own) == 0 ? i32(user->getValue()) : none, c.number) << c.use << ", pin " << c.pin;
    }
}

TEST_F(Routing, SharesPinsOnlyAsInputs)
{
    const struct {
        u32 pin, secondMode;
        bool shared;
    } cases[] = {{12, 0, true}, {12, 1, false}, {10, 0, false}, {26, 0, false}, {30, 0, true}};
    for (const auto& c : cases) {
        ResourceSet own;
        own.add(chip.createPin(c.pin))->setPinMode(0);
        own.add(chip.createPin(c.pin))->setPinMode(c.secondMode);
        EXPECT_EQ(allocate(own) == 0, c.shared) << c.pin << ", mode " << c.secondMode;
    }
}

// Trying every combination of the free parts would take years.
TEST_F(Routing, GivesUpImpossibleAllocationsSoon)
{
    for (u32 i = 0; i < 6; ++i) {
        set.add(chip.createCounter());
        set.add(chip.createIntTrig());
        set.add(chip.createPin());
    }
    for (int driver = 0; driver < 2; ++driver) set.add(chip.createSynlinkLine(2, createLogicLevel(ozuHigh)));
    EXPECT_EQ(allocate(set), GRABIX_ERROR_NOT_ENOUGH_RESOURCES);
}

TEST_F(Routing, ReservesResourcesByKindAndReleasesThemInReverse)
{
    const OzuPinHandle pin = set.add(chip.createPin());
    const OzuCounterHandle counter = chip.createCounter();
    counter->setConfiguration(
        {.sourcePolarity = 0, .word5 = 1, .mode = ozuTrain, .loadA = 10, .loadB = 20, .word16 = 9});
    counter->setOutputPin(pin);
    counter->setSource(createTimebase(ozu50MHz), status);
    set.add(events.createSharedEvent(pin));
    drive(set, externalLine, 1, counter);
    set.add(chip.createSynlinkLine(6, set.add(chip.createExtTrig(2))));
    set.add(counter);
    set.reserve(status);
    const std::vector<simulator::TracedRequest> trace = simulator::takeTrace();
    EXPECT_EQ(wiringOf(trace), (Wiring{"counter3 loads 9 19 inputs pin24 - - timebase3 -", "ext6 off", "pin24 mode 1",
                                       "synlink6 from ext6", "line1 from counter3", "slot5 from pin24"}));
    EXPECT_EQ(describeOtherSettings(trace.at(0).record<OzuCounterRecord>()),
              "gatePolarity 1, outputPolarity 1, mode 2, word5 1, word6 1, word11 1, word12 1, word14 2, word15 1, "
              "word16 9");

    // All parts are released, even if releasing one of them fails.
    simulator::startTrace();
    simulator::failRequest(kernelEventResource.id, GRABIX_ERROR_TIMEOUT);
    Status released;
    set.release(released);
    EXPECT_EQ(released.code(), GRABIX_ERROR_TIMEOUT);
    const std::vector<simulator::TracedRequest> releases = simulator::takeTrace();
    EXPECT_EQ(wiringOf(releases),
              (Wiring{"slot5 off", "line1 off", "synlink6 off", "pin24 off", "ext6 off", "counter3 off"}));
    for (const simulator::TracedRequest& request : releases) EXPECT_EQ(request.status, 0);
}

TEST_F(Routing, UsesOnlyEventSlotsThatTheSourceCanReach)
{
    const auto slotsOf = [&](const ResourceHandle& source, std::optional<u32> toPin = {}) {
        ResourceSet own;
        own.add(source);
        const OzuPinHandle pin = toPin ? own.add(chip.createPin(toPin)) : nullptr;
        std::vector<u32> slots;
        for (;;) {
            const EventHandle event =
                own.add(pin ? events.createSharedEvent(source, pin) : events.createExclusiveEvent(source));
            if (allocate(own) != 0) return slots;
            slots.push_back(event->getValue());
            if (pin) return slots;
        }
    };
    using Slots = std::vector<u32>;
    EXPECT_EQ(slotsOf(lines.createByLineId(externalLine, 1, status)), (Slots{7, 3, 1, 0}));
    EXPECT_EQ(slotsOf(lines.createByLineId(synlinkLine, 0, status)), (Slots{1, 0}));
    EXPECT_EQ(slotsOf(createSignal(5)), (Slots{9, 8, 7, 6, 5, 4, 3, 2, 1, 0}));
    EXPECT_EQ(slotsOf(createSignal(2)), (Slots{1, 0}));
    EXPECT_EQ(slotsOf(createSignal(7)), Slots());
    EXPECT_EQ(slotsOf(chip.createPin(36)), (Slots{5, 4, 3, 2, 1, 0}));
    EXPECT_EQ(slotsOf(chip.createPin(8)), (Slots{9, 8, 7, 6, 1, 0}));
    EXPECT_EQ(slotsOf(createSignal(5), 18), Slots{9});
    EXPECT_EQ(slotsOf(createSignal(5), 14), Slots{1});
    EXPECT_EQ(slotsOf(createSignal(5), 30), Slots());
}

TEST_F(Routing, ProgramsASharedSlotForItsFirstAndLastUser)
{
    ResourceSet second;
    set.add(events.createSharedEvent(createSignal(1)));

    // If a reservation fails, the next user programs the slot.
    simulator::failRequest(kernelEventResource.id, GRABIX_ERROR_TIMEOUT);
    Status failed;
    set.reserve(failed);
    EXPECT_EQ(failed.code(), GRABIX_ERROR_TIMEOUT);
    takeWiring();

    set.reserve(status);
    second.add(events.createSharedEvent(createSignal(1), second.add(chip.createPin(22))));
    second.reserve(status);
    EXPECT_EQ(takeWiring(), (Wiring{"slot9 from signal1", "pin22 off", "slot9 to pin22"}));
    set.clear(status);
    EXPECT_EQ(takeWiring(), Wiring());
    second.clear(status);
    EXPECT_EQ(takeWiring(), (Wiring{"slot9 off", "pin22 off"}));
}

TEST_F(Routing, AllowsOnlyOnePolarityAndOneDriverForAnExternalLine)
{
    ResourceSet early, late, rival;
    early.add(lines.createByLineId(externalLine, 2, status));
    early.reserve(status);
    const TriggerPinHandle driven = drive(set, externalLine, 2, createSignal(alwaysLowSignal));
    set.reserve(status);
    late.add(lines.createByLineId(externalLine, 2, status))->setAnyPolarity();
    late.reserve(status);
    EXPECT_EQ(takeWiring(), (Wiring{"line2 off", "slot9 from signal6", "line2 from slot9"}));

    rival.add(lines.createByLineId(externalLine, 2, status))->setPolarity(0);
    EXPECT_EQ(allocate(rival), GRABIX_ERROR_NOT_ENOUGH_RESOURCES);
    rival = {};
    drive(rival, externalLine, 2, createSignal(frameValidSignal));
    EXPECT_EQ(allocate(rival), GRABIX_ERROR_NOT_ENOUGH_RESOURCES);
    rival = {};
    early = {};

    simulator::failRequest(kernelExtTrigPinResource.id, GRABIX_ERROR_TIMEOUT);
    Status failed;
    driven->invertPolarity(failed);
    EXPECT_TRUE(driven->isHigh());
    takeWiring();
    driven->invertPolarity(status);
    set.clear(status);
    late.clear(status);
    EXPECT_EQ(takeWiring(), (Wiring{"line2 low from slot9", "line2 low off", "slot9 off"}));
}

TEST_F(Routing, ConnectsSynlinkLinesThroughTheTimingChip)
{
    const auto counter = [&] { return ResourceHandle(chip.createCounter()); };
    const auto external = [&] { return ResourceHandle(lines.createByLineId(externalLine, 1, status)); };
    const auto synlink = [&] { return ResourceHandle(lines.createByLineId(synlinkLine, 2, status)); };
    const auto level = [] { return createSignal(alwaysLowSignal); };
    const auto nothing = [] { return ResourceHandle(); };
    const struct {
        std::function<ResourceHandle()> source;
        u32 polarity;
        Wiring on, off;
    } cases[] = {
        {counter, 0, {"int7 from counter5 inverted", "synlink4 from int7"}, {"synlink4 off", "int7 off"}},
        {synlink, 1, {"int7 from synlink2", "synlink4 from int7"}, {"synlink4 off", "int7 off"}},
        {external, 1, {"ext5 off", "synlink4 from ext5"}, {"synlink4 off", "ext5 off"}},
        {external,
         0,
         {"int7 from ext5 inverted", "ext5 off", "synlink4 from int7"},
         {"synlink4 off", "ext5 off", "int7 off"}},
        {level,
         0,
         {"slot9 from signal6", "feed0 low from slot9", "ext0 off", "synlink4 from ext0"},
         {"slot9 off", "synlink4 off", "ext0 off", "feed0 low off"}},
        {nothing, 1, {"feed0 off", "ext0 from synlink4"}, {"ext0 off"}},
    };
    for (const auto& c : cases) {
        const ResourceHandle source = c.source();
        if (source && source->getType() == ResourceType::counter) chip.assignValues(status);
        drive(set, synlinkLine, 4, source, c.polarity);
        set.reserve(status);
        EXPECT_EQ(takeWiring(), c.on);
        EXPECT_EQ(lines.countOpenOfType(synlinkLine), 1u);
        set.clear(status);
        EXPECT_EQ(takeWiring(), c.off);
    }
}

TEST_F(Routing, RemovesARouteWithoutCuttingOthersFromTheSameSource)
{
    ResourceSet first, inverse;
    drive(first, synlinkLine, 0, createSignal(frameValidSignal));
    first.reserve(status);
    drive(set, synlinkLine, 1, createSignal(frameValidSignal));
    set.reserve(status);
    takeWiring();
    drive(inverse, synlinkLine, 2, createSignal(frameValidSignal), 0);
    inverse.reserve(status);
    EXPECT_EQ(takeWiring(), (Wiring{"feed1 low from slot1", "ext1 off", "synlink2 from ext1"}));
    first.clear(status);
    EXPECT_EQ(takeWiring(), Wiring{"synlink0 off"});
    inverse.clear(status);
    set.clear(status);

    for (auto [route, line] : {std::pair(&first, 0), std::pair(&set, 1)}) {
        const TriggerPinHandle source = lines.createByLineId(synlinkLine, 3, status);
        drive(*route, externalLine, line, source);
        route->add(source);
        takeWiring();
        route->reserve(status);
    }
    EXPECT_EQ(takeWiring(), (Wiring{"slot0 from ext1", "line1 from slot0", "feed1 off", "ext1 from synlink3"}));
}

TEST_F(Routing, DistinguishesExternalAndSynlinkLinesWithTheSameNumber)
{
    const EventResourceManager::Slots oneSlot{.firstRange = 1, .secondRange = 0};
    EventResourceManager few(chip.device(), oneSlot);
    ResourceSet own;
    for (const LineKind kind : {externalLine, synlinkLine})
        own.add(few.createSharedEvent(own.add(lines.createByLineId(kind, 1, status))));
    EXPECT_EQ(allocate(own), GRABIX_ERROR_NOT_ENOUGH_RESOURCES);
}

TEST_F(Routing, WatchesALineFromItsFirstToItsLastUser)
{
    auto reservation = std::make_unique<TriggerLineReservation>(lines);
    Status failed, beyond;
    simulator::failRequest(kernelReserveExtTriggerLine.id, GRABIX_ERROR_TIMEOUT);
    reservation->reserveTriggerLine(2, failed);
    EXPECT_EQ(takeWiring(), (Wiring{"line2 off", "slot8 from line2", "watch2 slot8", "slot8 off"}));
    reservation->reserveTriggerLine(4, beyond);
    EXPECT_EQ(beyond.code(), GRABIX_ERROR_BAD_TRIGGER_LINE);

    reservation->releaseTriggerLine(2, status);
    for (const u32 line : {2, 2, 1, 1}) reservation->reserveTriggerLine(line, status);
    reservation->releaseTriggerLine(2, status);
    EXPECT_EQ(takeWiring(), (Wiring{"line2 off", "slot8 from line2", "watch2 slot8", "line1 off", "slot7 from line1",
                                    "watch1 slot7"}));
    reservation->releaseTriggerLine(2, status);
    reservation.reset();
    EXPECT_EQ(takeWiring(), (Wiring{"watch2 off", "slot8 off", "watch1 off", "slot7 off"}));
}
