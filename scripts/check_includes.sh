#!/usr/bin/env bash
# An include runs downwards: a room knows itself and the floors below it, and no room beside it or above.
set -euo pipefail
cd "$(dirname "$0")/.."

# From the top down, the rooms of a floor on one line.
floors=(
    "api registry"
    "configfiles"
    "camerafile/language"
    "camerafile/description"
    "device/inventory"
    "device/smartcamera"
    "device/thirdgen device/secondgen"
    "device/unit"
    "device/board"
    "device/signals device/geometry device/buffers device/chips device/routing"
    "attributes imaging"
    "runtime"
    "resources"
    "protocol"
)

status=0
may_include() { # FOLDER PATTERN
    if [ -d "$1" ] && grep -rnE '#include "' "$1" | grep -vE "#include \"($2)"; then status=1; fi
}

below="grabix/|platform/|imageservices/image.h"
for ((i = ${#floors[@]} - 1; i >= 0; --i)); do
    for room in ${floors[i]}; do may_include "src/$room" "$below|$room/"; done
    for room in ${floors[i]}; do below+="|$room/"; done
done
may_include platform "platform/"
may_include include "grabix/"
may_include examples "grabix/"
# The driver and the image services share only the lowest floor and the status with the library.
for neighbor in simulator imageservices; do
    may_include $neighbor "$neighbor/|grabix/|platform/|protocol/|runtime/status.h"
done
[ $status -eq 0 ] || echo "These includes run upwards or sideways." >&2

if find src -mindepth 2 -type f | grep -vE "^src/($below)"; then
    echo "These files lie in no known room." >&2
    status=1
fi
exit $status
