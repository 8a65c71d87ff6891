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
tone short_stairs.wav 2 16000 "$(sine '(400+200*floor(t))')"
tone stairs.wav 4 16000 "$(sine '(400+200*floor(t))')"
tone stairs.ogg 4 22050 "$(sine '(400+200*floor(t))')"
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

# corners FILE WIDTH OPTIONS: three seconds in which red, green, blue and white move on by a corner each second, with the
# stairs of tones on the left.
mkdir assets/movies
corners() {
    local color='mod(if(lt(Y,H/2),gte(X,W/2),3-gte(X,W/2))+floor(T+0.001),4)'
    "$FFMPEG" -v error -nostdin -filter_complex "color=s=$2x48:r=20:d=3, format=gbrp,
        geq=r='255*eq(mod($color,3),0)':g='255*mod($color,2)':b='255*gte($color,2)', format=yuv420p;
        aevalsrc='$(sine '(400+200*floor(t))')|0':d=${sound:-3}:s=44100" "${@:3}" "assets/movies/$1"
}
corners corners.mp4 96 -c:v libx264 -c:a aac -movflags +faststart
sound=1 corners short_sound.mp4 64 -c:v libx264 -c:a aac
corners corners.webm 70 -c:v libvpx -c:a libvorbis
corners corners.ogv 64 -c:v libtheora -q:v 8 -c:a libvorbis
