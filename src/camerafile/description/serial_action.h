// The action that sends a command to the camera over the serial port and checks the answer. It runs whenever the unit
// commits a setup.
#pragma once

#include <optional>
#include <string>

#include "camerafile/description/actions.h"

namespace camerafile {

struct CameraActionSerial : IdentifiedObject<ObjectKind::serialAction> {
    // The texts as they are in the camera file, with escape codes. If the action belongs to a numeric attribute, each
    // text can contain a template for the raw value (see expandTemplate).
    std::optional<std::string> commandText;
    std::optional<std::string> responseText; // if it is missing, no answer is read

    // The time limit in milliseconds, for the command and again for the answer. The default is 2000, and -1 means no
    // limit.
    std::optional<i32> timeout;
    std::optional<i32> delay;    // milliseconds to wait afterwards
    std::optional<i32> checksum; // 1 appends a CRC to the command

    void runAtCommit(const ActionContext& context, Status& status) const;
};

// Replaces the template in `bytes` by the value. A template is "%2r" for two raw bytes, or an integer conversion of
// printf, such as "%04X". If there are several integer conversions, only the first one is replaced. Without a raw
// field, "%%" becomes "%".
std::string expandTemplate(const std::string& bytes, i32 value, Status& status);

void appendChecksum(std::string& bytes);

} // namespace camerafile
