#!/usr/bin/env bash
# publish.sh BUILD FOLDER: publishes the sample's version 2. FOLDER/Patch is then what its web server offers.
set -euo pipefail
sample=$(cd "$(dirname "$0")/.." && pwd)
build=$1 folder=$2

"$build/pack" bundles "$sample/version2" "$folder/Q7-1.0.1-1.0.2/element"
"$build/pack" patch "$folder" 1.0.1 1.0.2 sample
cp "$sample/update/version.xml" "$folder/Patch"

mkdir -p "$folder/Patch/audio"
cp "$build"/assets/Audio/GeneratedSoundBanks/Android/*.bnk "$folder/Patch/audio"
cp "$build"/sample/media/version2/*.bnk "$folder/Patch/audio"
bash "$sample/media/bank_index.sh" "$folder/Patch/audio" 2
