#!/usr/bin/env bash
# The tests' sounds, from an encoder that isn't ours. The folder assets/ is copied into the asset folder of a test.
set -euo pipefail
mkdir -p sources/sounds assets

inputs=() outputs=() count=0
# tone FILE SECONDS RATE 'LEFT[|RIGHT]' [OPTIONS]: all are encoded in one run below.
tone() {
    inputs+=(-f lavfi -i "aevalsrc='$4':d=$2:s=$3")
    outputs+=(-map $((count++)) "${@:5}" "sources/sounds/$1")
}
sine() { echo "0.2*sin(2*PI*$1*t)"; }

tone 400.wav 1 44100 "$(sine 400)"
tone 600.ogg 2 22050 "$(sine 600)"
tone 800.wav 2 48000 "$(sine 800)" -c:a pcm_s24le
tone byte.wav 1 8000 "$(sine 400)" -c:a pcm_u8
tone float.wav 1 96000 "$(sine 400)" -c:a pcm_f32le
tone stereo.wav 1 32000 "$(sine 400)|$(sine 600)"
tone stereo.ogg 1 48000 "$(sine 400)|$(sine 600)"
# 400 Hz in the first second, 600 in the second, ...
tone stairs.wav 4 16000 "$(sine '(400+200*floor(t))')"
tone long_stairs.ogg 12 44100 "$(sine '(400+200*floor(t))')|$(sine '(400+200*floor(t))')"
"$FFMPEG" -v error -nostdin "${inputs[@]}" "${outputs[@]}"
"$PACK" bundles sources assets

# bank NAME: of the source on the standard input.
bank() {
    cat > "sources/sounds/$1.json"
    "$PACK" bank "sources/sounds/$1.json" "assets/$1.bnk"
}
bank tones < "$(dirname "$0")/tones.json"
bank play_own <<< '{ "events": [{ "name": "play_own", "play": [{ "clip": "byte.wav" }] }] }'
bank play_own_new <<< '{ "events": [{ "name": "play_own", "play": [{ "clip": "600.ogg" }] }] }'
