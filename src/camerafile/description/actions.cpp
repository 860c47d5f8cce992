#include "camerafile/description/actions.h"

#include "camerafile/description/camera_attribute.h"
#include "device/unit/acq_unit.h"
#include "grabix/attributes.h"

namespace camerafile {

void CameraActionClock::bindAttribute(const CameraActionList& owner, Status& status)
{
    if (dynamic_cast<const CameraAttributeNumeric*>(&owner))
        useBoundAttribute = true;
    else
        status.fail(GRABIX_ERROR_CAMERA_FILE_CORRUPT);
}

void CameraActionClock::runAtInitialize(const ActionContext& context, Status& status) const
{
    double wanted = frequency;
    if (useBoundAttribute && context.attribute)
        wanted = useDisplayedValue ? context.attribute->getDisplayedCurrent() : context.attribute->current;
    context.unit.board().setAttributeDouble(IMG_ATTR_MASTER_CLOCK, wanted, status);
}

bool CameraActionInterface::isGeneric() const
{
    return settings.key == InterfaceTypeKey();
}

void CameraActionInterface::runAtInitialize(const ActionContext& context, Status& status) const
{
    if (settings.servesBoardType(context.unit.board().getAttributeU32(IMG_ATTR_INTERFACE_TYPE, status)))
        settings.applyToAcqUnit(context.unit, status);
}

} // namespace camerafile
