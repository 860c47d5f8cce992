#!/usr/bin/env bash
# An include runs downwards: a floor knows those below it and none above.
set -euo pipefail
cd "$(dirname "$0")/.."

floors=(api configfiles camerafile device attributes runtime resources protocol)
status=0
for ((i = 0; i < ${#floors[@]}; ++i)); do
    above=$(IFS='|'; echo "${floors[*]:0:i}")
    [ -n "$above" ] || continue
    if grep -rnE "#include \"($above)/" "src/${floors[i]}"; then status=1; fi
done
if grep -rnE '#include "(api|configfiles|camerafile|device|attributes|runtime|resources|protocol)/' platform; then status=1; fi
if grep -rnE '#include "(api|configfiles|camerafile|device|attributes|runtime|simulator)/' simulator imageservices |
    grep -v 'simulator/.*"simulator/'; then status=1; fi
if grep -rnE '#include "' examples include | grep -v '#include "grabix/'; then status=1; fi
[ $status -eq 0 ] || echo "These includes run upwards." >&2
exit $status
