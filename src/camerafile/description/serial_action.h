// The action that sends the camera a command over the serial port, and checks its answer, whenever a unit commits.
#pragma once

#include <optional>
#include <string>

#include "camerafile/description/actions.h"

namespace camerafile {

struct CameraActionSerial : CameraAttributeTicket<TicketKind::serialAction> {
    // As written, with their escape codes. In the action of a numeric attribute each may hold a template for its value.
    std::optional<std::string> commandText;
    std::optional<std::string> responseText; // without one nothing is read

    std::optional<i32> timeout;  // milliseconds for the command and again for the answer; 2000 unless set, -1 for ever
    std::optional<i32> delay;    // milliseconds to wait afterwards
    std::optional<i32> checksum; // 1 appends a CRC to the command

    void runAtCommit(const ActionContext& context, Status& status) const;
};

// Puts the value in the place of a template: "%2r" for two bytes of it, or one integer conversion of printf's, as in
// "%04X". What is neither stays as it is.
std::string expandTemplate(const std::string& bytes, i32 value, Status& status);

void appendChecksum(std::string& bytes);

} // namespace camerafile
