// The taps through which a camera delivers its image: the part of the image that each tap delivers, the corner in which
// it begins, and its data lanes. Only the `multiTapGrabbers` use taps 4 to 7. On other models, the settings of these
// taps must keep their defaults.
#include "registry/managers/sensor_managers.h"
#include "registry/managers/tap_managers.h"
#include "registry/rows/unit_rows.h"

namespace {

constexpr Models withTap(u32 tap)
{
    return tap < 4 ? allModels : multiTapGrabbers;
}

template <class T>
AttributeRegistryRecord tapSetting(AttributeName name, const char* displayName, u32 tap, T value, i32 error)
{
    return attribute(name, displayName, 8, always, stateOpen,
                     {on(withTap(tap), Simple(value)), on(allModels & ~withTap(tap), only(value, error))});
}

AttributeRegistryRecord validRect(AttributeName name, const char* displayName, u32 tap, i32 error = 0)
{
    return tapSetting(name, displayName, tap, Rect(), error);
}

AttributeRegistryRecord direction(AttributeName name, const char* displayName, u32 tap)
{
    constexpr u32 fromLeftTop = 1; // 0 = bottom left, 2 = bottom right, 3 = top right
    return tapSetting(name, displayName, tap, fromLeftTop, GRABIX_ERROR_BAD_TAP_DIRECTION);
}

AttributeRegistryRecord firstDataLane(AttributeName name, const char* displayName, u32 tap)
{
    constexpr u32 laneOfSameNumber = 0xFFFFFFFF;
    return tapSetting(name, displayName, tap, laneOfSameNumber, GRABIX_ERROR_BAD_DATA_LANES);
}

AttributeRegistryRecord dataLanes(AttributeName name, const char* displayName, u32 tap)
{
    const Models derived = withTap(tap) & ~(colorAnalog | Relup);
    return attribute(
        name, displayName, 8, always, stateOpen,
        {on(derived, MonoTapDatalane(tap)), on(allModels & ~derived, only(0u, GRABIX_ERROR_BAD_DATA_LANES))});
}

NumTaps oneOf(std::vector<u32> counts)
{
    return NumTaps(EqualToListElement(std::move(counts), GRABIX_ERROR_BAD_TAP_COUNT));
}

} // namespace

AttributeRows tapGeometryRows()
{
    return {
        attribute(ID(IMG_ATTR_NUM_TAPS), "Number Of Taps", 2, always, never,
                  {on(analogGrabbers | Sorvik, oneOf({1})), on(twoTapGrabbers, oneOf({1, 2})),
                   on(group1Digital, oneOf({1, 2, 4})), on(multiTapGrabbers, oneOf({1, 2, 4, 8}))}),

        // A tap is in use if its rectangle isn't empty. By default, only tap 0 is in use, and delivers the whole image.
        attribute(
            ID(IMG_ATTR_TAP_0_VALID_RECT), "Tap 0 Valid Rectangle", 8, always, stateOpen,
            {on(analogGrabbers, Simple(Rect(0, 780, 0, 525))), on(parallelDigital, Simple(Rect(0, 1300, 0, 1030))),
             on(group1CameraLink, Simple(Rect(0, 512, 0, 512))), on(twoTapGrabbers, Simple(Rect(0, 1004, 0, 1004))),
             on(multiTapGrabbers, Simple(Rect(0, 1280, 0, 1024))), on(Sorvik, SorvikMaxImageRect())}),
        validRect(ID(IMG_ATTR_TAP_1_VALID_RECT), "Tap 1 Valid Rectangle", 1),
        validRect(ID(IMG_ATTR_TAP_2_VALID_RECT), "Tap 2 Valid Rectangle", 2),
        validRect(ID(IMG_ATTR_TAP_3_VALID_RECT), "Tap 3 Valid Rectangle", 3),
        validRect(ID(IMG_ATTR_TAP_4_VALID_RECT), "Tap 4 Valid Rectangle", 4, GRABIX_ERROR_BAD_TAP_4_RECT),
        validRect(ID(IMG_ATTR_TAP_5_VALID_RECT), "Tap 5 Valid Rectangle", 5, GRABIX_ERROR_BAD_TAP_5_RECT),
        validRect(ID(IMG_ATTR_TAP_6_VALID_RECT), "Tap 6 Valid Rectangle", 6, GRABIX_ERROR_BAD_TAP_6_RECT),
        validRect(ID(IMG_ATTR_TAP_7_VALID_RECT), "Tap 7 Valid Rectangle", 7, GRABIX_ERROR_BAD_TAP_7_RECT),

        direction(ID(IMG_ATTR_TAP_0_DIRECTION), "Tap 0 Direction", 0),
        direction(ID(IMG_ATTR_TAP_1_DIRECTION), "Tap 1 Direction", 1),
        direction(ID(IMG_ATTR_TAP_2_DIRECTION), "Tap 2 Direction", 2),
        direction(ID(IMG_ATTR_TAP_3_DIRECTION), "Tap 3 Direction", 3),
        direction(ID(IMG_ATTR_TAP_4_DIRECTION), "Tap 4 Direction", 4),
        direction(ID(IMG_ATTR_TAP_5_DIRECTION), "Tap 5 Direction", 5),
        direction(ID(IMG_ATTR_TAP_6_DIRECTION), "Tap 6 Direction", 6),
        direction(ID(IMG_ATTR_TAP_7_DIRECTION), "Tap 7 Direction", 7),

        firstDataLane(ID(IMG_ATTR_TAP_0_FIRST_DATALANE), "Tap 0 First Data Lane", 0),
        firstDataLane(ID(IMG_ATTR_TAP_1_FIRST_DATALANE), "Tap 1 First Data Lane", 1),
        firstDataLane(ID(IMG_ATTR_TAP_2_FIRST_DATALANE), "Tap 2 First Data Lane", 2),
        firstDataLane(ID(IMG_ATTR_TAP_3_FIRST_DATALANE), "Tap 3 First Data Lane", 3),
        firstDataLane(ID(IMG_ATTR_TAP_4_FIRST_DATALANE), "Tap 4 First Data Lane", 4),
        firstDataLane(ID(IMG_ATTR_TAP_5_FIRST_DATALANE), "Tap 5 First Data Lane", 5),
        firstDataLane(ID(IMG_ATTR_TAP_6_FIRST_DATALANE), "Tap 6 First Data Lane", 6),
        firstDataLane(ID(IMG_ATTR_TAP_7_FIRST_DATALANE), "Tap 7 First Data Lane", 7),

        attribute(ID(IMG_ATTR_TAP_0_DATALANES), "Tap 0 Data Lanes", 8, always, stateOpen,
                  {on(colorAnalog, ColorTapDatalane()), on(allModels & ~colorAnalog, MonoTapDatalane(0))}),
        dataLanes(ID(IMG_ATTR_TAP_1_DATALANES), "Tap 1 Data Lanes", 1),
        dataLanes(ID(IMG_ATTR_TAP_2_DATALANES), "Tap 2 Data Lanes", 2),
        dataLanes(ID(IMG_ATTR_TAP_3_DATALANES), "Tap 3 Data Lanes", 3),
        dataLanes(ID(IMG_ATTR_TAP_4_DATALANES), "Tap 4 Data Lanes", 4),
        dataLanes(ID(IMG_ATTR_TAP_5_DATALANES), "Tap 5 Data Lanes", 5),
        dataLanes(ID(IMG_ATTR_TAP_6_DATALANES), "Tap 6 Data Lanes", 6),
        dataLanes(ID(IMG_ATTR_TAP_7_DATALANES), "Tap 7 Data Lanes", 7),
    };
}
