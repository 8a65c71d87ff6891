#!/usr/bin/env bash
# bank_index.sh FOLDER VERSION: writes FOLDER/index.idx, the index of the sound banks in it.
set -euo pipefail
export LC_ALL=C   # the same order on every machine
cd "$1"
{
    for bank in *.bnk; do
        echo "$bank,$(md5sum < "$bank" | cut -d ' ' -f 1),$(wc -c < "$bank")"
    done
    printf %s "$2"
} > index.idx
