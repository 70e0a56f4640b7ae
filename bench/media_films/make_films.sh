#!/bin/sh
# Makes the measured films anew; needs ffmpeg with libx264 and drawtext.
set -eu
cd "$(dirname "$0")"

# film NAME SIZE RATE
film() {
  ffmpeg -hide_banner -loglevel error -y \
    -f lavfi -i "gradients=s=$2:r=$3:d=8:c0=0x16324f:c1=0xc9744b:speed=0.02:seed=7,\
drawtext=text='%{pts\\:hms}':fontcolor=white:fontsize=h/8:x=(w-tw)/2:y=h*0.4" \
    -c:v libx264 -preset veryslow -crf 32 -pix_fmt yuv420p "$1"
}
film 1080p25.mkv 1920x1080 25
film 720p50.mkv 1280x720 50
