// A camera may deliver its image through up to eight taps, each with a part of the image and a direction of its own.
// This works out, from the attributes of a unit, which window the hardware must cut and where each part of it goes; and
// it finds the nearest region of interest that the taps can deliver.
#pragma once

#include <memory>

#include "device/geometry/tap_computation.h"

class AttributeOwner;
class ROI;

class TapDemystify {
public:
    // None, with GRABIX_ERROR_BAD_TAP_CONFIGURATION, for a number that is no layout. `roi` is where the unit keeps its
    // region engine, which comes and goes.
    static std::unique_ptr<TapDemystify> create(const AttributeOwner& unit, const std::unique_ptr<ROI>& roi, u32 layout,
                                                Status& status);

    // How many of the eight taps deliver anything.
    static u32 countTaps(const AttributeOwner& unit);

    // The image that one tap delivers.
    Rect getImageRect() const;
    // Between the lines of a field, as the user counts them, and the lines of the image.
    enum class Toward { image, user };
    Rect transformRect(const Rect& rect, Toward toward) const;

    // Publishes the configuration that the unit's attributes ask for. It stays valid until it is invalidated.
    void buildTapConfiguration(Status& status);
    const TapConfiguration& getTapConfiguration() const { return published_; }
    bool isValid() const { return valid_; }
    void invalidate() { valid_ = false; }

    // The nearest that the taps can deliver; all zero, with the last reason, when there is none. `larger` grows the
    // rectangle, else it shrinks. Regions are relative to the window.
    Rect fitROI(const Rect& roi, const Rect& window, u32 horizontalScale, u32 verticalScale, bool larger,
                bool offsetsFirst, Status& status) const;
    Rect fitROICompatible(const Rect& roi, const Rect& window, u32 horizontalScale, u32 verticalScale,
                          Status& status) const;
    Rect fitROIToMaxImageRect(const Rect& roi, Status& status) const;
    Rect fitAcquisitionWindow(const Rect& window, bool larger, bool offsetsFirst, Status& status) const;

private:
    TapDemystify(const AttributeOwner& unit, const std::unique_ptr<ROI>& roi, TapLayout layout)
        : unit_(unit), roi_(roi), layout_(layout)
    {
    }

    bool usesFieldMode() const;
    TapAttributes readAttributes(Status& status) const;
    TapComputation prepare(const TapComputation::Request& request, Status& status) const;

    const AttributeOwner& unit_;
    const std::unique_ptr<ROI>& roi_;
    const TapLayout layout_;
    TapConfiguration published_;
    bool valid_ = false;
};
