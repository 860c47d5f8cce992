#!/usr/bin/env bash
# check_debian.sh RELEASE: installs a minimal Debian, for example trixie, in a temporary folder. There, an ordinary user
# runs ./snap and ./check in a copy of this folder. Everything is deleted at the end. Only root can run this script.
set -euo pipefail
cd "$(dirname "$0")/.."
source scripts/build.sh

install_missing debootstrap
root=$(mktemp -d)
trap 'rm -rf --one-file-system "$root"' EXIT
chmod 755 "$root"
echo "Installing a minimal Debian $1"
debootstrap --variant=minbase --include=sudo "$1" "$root" >"$root/log" || { tail -n 20 "$root/log" >&2; exit 1; }
cp /etc/hosts /etc/resolv.conf "$root/etc/"
echo 'user ALL=(ALL) NOPASSWD: ALL' >"$root/etc/sudoers.d/user"
mkdir "$root/grabix"
tar -c --exclude='./build*' --exclude=./.git . | tar -x -C "$root/grabix"

# These mounts belong to a new namespace, so they disappear when its last process ends.
unshare --mount --pid --fork --kill-child bash -euc '
    mount -t proc proc "$0/proc"
    mount --rbind /dev "$0/dev"
    chroot "$0" useradd --create-home --shell /bin/bash user
    chroot "$0" chown -R user: /grabix
    chroot "$0" su - user -c "cd /grabix && ./snap && ./check"' "$root"
