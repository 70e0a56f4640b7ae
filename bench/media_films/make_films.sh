#!/bin/sh
# Makes the measured films anew; needs ffmpeg with libx264 and drawtext.
set -eu
cd "$(dirname "$0")"

# film NAME SIZE RATE [OPTION…]
film() {
  name=$1 size=$2 rate=$3
  shift 3
  ffmpeg -hide_banner -loglevel error -y \
    -f lavfi -i "gradients=s=$size:r=$rate:d=8:c0=0x16324f:c1=0xc9744b:speed=0.02:seed=7,\
drawtext=text='%{pts\\:hms}':fontcolor=white:fontsize=h/8:x=(w-tw)/2:y=h*0.4" \
    -c:v libx264 -preset veryslow -crf 32 -pix_fmt yuv420p "$@" "$name"
}
film 1080p25.mkv 1920x1080 25
# Of a kind that can be sent round after round.
film 720p50.mpegts 1280x720 50 -bf 0 -muxdelay 0 -muxpreload 0 -f mpegts
