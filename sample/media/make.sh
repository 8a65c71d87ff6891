#!/usr/bin/env bash
# The sample's sounds and its movie, out of ffmpeg's generators. The build runs it: see make_media in cmake/content.cmake.
set -euo pipefail
here=$(dirname "$0")
mkdir -p resources sound banks assets/movies assets/res_base/package
# render FILE GRAPH [OPTIONS]
render() { "$FFMPEG" -v error -nostdin -filter_complex "$2" "${@:3}" "$1"; }

# The click of a button: a short, falling ping. A built-in resource.
render resources/btn_shubiao1.wav "aevalsrc='0.5*sin(2*PI*(1500-4000*t)*t)*exp(-70*t)':d=0.08"

# A step: a thud with some gravel. A clip in the package "sound".
render sound/step.wav "aevalsrc='(0.6*sin(2*PI*85*t)*exp(-35*t)+0.7*(random(0)-0.5)*exp(-25*t))*min(1,200*t)':d=0.18,
    lowpass=1800"
# A blow that lands: a falling thump with a crack.
render sound/hit.wav "aevalsrc='(0.7*sin(2*PI*(170-220*t)*t)*exp(-16*t)+0.8*(random(0)-0.5)*exp(-45*t))*min(1,400*t)':d=0.3"
"$PACK" bundles sound bundles
"$PACK" package bundles assets/res_base/package/sound.png

# The brook: filtered noise that bubbles.
render banks/brook.ogg "anoisesrc=d=6:c=pink:r=22050:seed=1, highpass=500, lowpass=5000,
    tremolo=7:0.35, tremolo=2.5:0.25, volume=1.5"

# The music, 16 s: plucked notes of a pentatonic scale, two a second, over a bass that changes every four seconds.
# music KEYNOTE: in hertz.
music() {
    local degree="mod(floor(2*t)*floor(2*t)+3*floor(t/2),7)"
    local note="sin(2*PI*$1*pow(2,floor(12*$degree/5)/12)*t)*exp(-7*mod(t,0.5))*min(1,150*mod(t,0.5))"
    local bass="sin(2*PI*if(mod(floor(t/4),2),110,147)*t)*sin(PI*mod(t,4)/4)"
    render banks/music.ogg "aevalsrc='0.22*$note+0.1*$bass|0.16*$note+0.13*$bass':d=16:s=22050"
}
music 294

cp "$here"/*.json banks
for bank in Init valley; do
    "$PACK" bank banks/$bank.json assets/Audio/GeneratedSoundBanks/Android/$bank.bnk
done
bash "$here/bank_index.sh" assets/Audio/GeneratedSoundBanks/Android 1

# Version 2 has the tune a fifth higher.
rm banks/music.ogg
music 441
mkdir version2
"$PACK" bank banks/valley.json version2/valley.bnk

# The movie on the board: a flight into the Mandelbrot set, with a soft chord.
render assets/movies/board.mp4 "mandelbrot=s=320x180:r=20:maxiter=200:end_scale=0.05:end_pts=120, format=yuv420p;
    aevalsrc='0.02*(sin(2*PI*220*t)+sin(2*PI*330*t))*sin(PI*t/6)':s=22050" -t 6 -c:v libx264 -preset veryfast -c:a aac
