#!/usr/bin/env bash
# An include runs downwards: a floor knows those below it and none above.
set -euo pipefail
cd "$(dirname "$0")/.."

floors=(api device attributes runtime resources protocol)
status=0
for ((i = 0; i < ${#floors[@]}; ++i)); do
    above=$(IFS='|'; echo "${floors[*]:0:i}")
    [ -n "$above" ] || continue
    if grep -rnE "#include \"($above)/" "src/${floors[i]}"; then status=1; fi
done
if grep -rnE '#include "(api|device|attributes|runtime|resources|protocol)/' platform; then status=1; fi
# The driver and the image services share only the lowest floors and the status with the library.
if grep -rnE '#include "(api|device|attributes|runtime)/' simulator imageservices |
    grep -v '"runtime/status.h"'; then status=1; fi
if grep -rnE '#include "' examples include | grep -v '#include "grabix/'; then status=1; fi
[ $status -eq 0 ] || echo "These includes run upwards." >&2
exit $status
