#!/usr/bin/env bash
# check_headers.sh LIBRARY: checks that each public header compiles on its own, in C89 and in C++98. Also checks that
# the library exports exactly the functions that the headers declare.
set -euo pipefail
cd "$(dirname "$0")/../include"
for header in grabix/*.h; do
    "${CC:-cc}" -std=c89 -pedantic -Wall -Wextra -Werror -I. -fsyntax-only -x c "$header"
    "${CXX:-c++}" -std=c++98 -pedantic -Wall -Wextra -Werror -I. -fsyntax-only -x c++ "$header"
done
diff --label declared --label exported -U0 \
    <(grep -ohE '\b(img|grabixu|SetTslRT)\w+\(' grabix/*.h | tr -d '(' | sort -u) \
    <(nm -D --defined-only "$1" | awk '{ print $3 }' | sort)
