#!/usr/bin/env bash
# Each public header is plain C and stands by itself, and the library exports what they declare: nothing else, no less.
set -euo pipefail
cd "$(dirname "$0")/../include"
for header in grabix/*.h; do
    "${CC:-cc}" -std=c89 -pedantic -Wall -Wextra -Werror -I. -fsyntax-only -x c "$header"
    "${CXX:-c++}" -std=c++98 -pedantic -Wall -Wextra -Werror -I. -fsyntax-only -x c++ "$header"
done
diff --label declared --label exported -U0 \
    <(grep -ohE '\b(img|grabixu|SetTslRT)\w+\(' grabix/*.h | tr -d '(' | sort -u) \
    <(nm -D --defined-only "$1" | awk '{ print $3 }' | sort)
