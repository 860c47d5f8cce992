#!/usr/bin/env bash
# The library exports the functions that the public headers declare, and no others.
set -euo pipefail
headers=$(dirname "$0")/../include/grabix
diff --label declared --label exported -u0 \
    <(grep -ohE '\b(img|grabixu|SetTslRT)\w+\(' "$headers"/*.h | tr -d '(' | sort -u) \
    <(nm -D --defined-only "$1" | awk '{ print $3 }' | sort)
