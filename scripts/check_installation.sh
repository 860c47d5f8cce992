#!/usr/bin/env bash
# check_installation.sh BUILD: installs a finished build into a temporary folder, and checks that programs can use it.
# The example snap.c is built with CMake, and opens an interface by its name. Then it is built with pkg-config, and
# opens a board by its index. Both must take the same picture. Last, the Python example runs.
set -euo pipefail
examples=$(realpath "$(dirname "$0")/../examples")
scratch=$(mktemp -d)
trap 'rm -rf "$scratch"' EXIT
export GRABIX_PARAMETERS=$scratch/parameters

cmake --install "$1" --prefix "$scratch/grabix" >/dev/null
mkdir "$scratch/program"
cd "$scratch/program"
cp "$examples/snap.c" program.c

cat >image.c <<'END'
#include <grabix/image_objects.h>
int main(void) { return ResizeAndCastImage(CreateImage("", 0), 1, 1, 0); }
END
cat >CMakeLists.txt <<'END'
cmake_minimum_required(VERSION 3.20)
project(Program LANGUAGES C)
find_package(Grabix 1.0 REQUIRED)
add_executable(program program.c)
target_link_libraries(program Grabix::grabix)
add_executable(image image.c)
target_link_libraries(image Grabix::optrasvc)
END
cmake -S . -B build -DCMAKE_PREFIX_PATH="$scratch/grabix" >/dev/null
cmake --build build >/dev/null
build/program img0 with_cmake.png >/dev/null
build/image

PKG_CONFIG_PATH=$(dirname "$(find "$scratch/grabix" -name grabix.pc)")
export PKG_CONFIG_PATH
read -ra flags < <(pkg-config --cflags --libs grabix)
cc program.c -o program "${flags[@]}"
LD_LIBRARY_PATH=$(pkg-config --variable=libdir grabix)
export LD_LIBRARY_PATH
./program boardIndex:0 with_pkg_config.png >/dev/null
cmp with_cmake.png with_pkg_config.png
python3 "$examples/picture.py" >/dev/null
