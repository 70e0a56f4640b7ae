#!/bin/sh
# Makes the sample media in files/ anew; needs ffmpeg with libx264, libopus and drawtext.
# But for teletext.mpegts, since ffmpeg writes no teletext: 8 s with an index on page 100 and subtitles on 888.
set -eu
cd "$(dirname "$0")/files"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

quiet="-hide_banner -loglevel error -y"
x264="-c:v libx264 -preset veryslow -pix_fmt yuv420p"

# picture TITLE COLOUR COLOUR SECONDS: slow colours, a title and a running clock that shows a seek.
picture() {
  echo "gradients=s=640x360:r=25:d=$4:c0=$2:c1=$3:speed=0.008:seed=7,\
drawtext=text='$1':fontcolor=white:fontsize=34:x=(w-tw)/2:y=h*0.4,\
drawtext=text='%{pts\\:hms}':fontcolor=white@0.8:fontsize=22:x=(w-tw)/2:y=h*0.58"
}

# chord LOW HIGH SECONDS: two soft tones that swell, so that languages and channels differ by ear.
chord() {
  echo "aevalsrc='0.12*(sin(2*PI*$1*t)+sin(2*PI*$2*t))*(0.6+0.4*sin(PI*t))':s=48000:d=$3"
}

# subtitles WORD: a line every four seconds.
subtitles() {
  for n in 0 1 2 3 4; do
    printf '%d\n00:00:%02d,500 --> 00:00:%02d,500\n%s %d\n\n' \
      $((n + 1)) $((n * 4)) $((n * 4 + 3)) "$1" $((n + 1))
  done
}

# The film: 20 s, sound and subtitles in French and English.
subtitles 'La lumière revient' >"$work/fra.srt"
subtitles 'The light returns' >"$work/eng.srt"
ffmpeg $quiet \
  -f lavfi -i "$(picture 'The Lamp at Grey Point' 0x16324f 0xc9744b 20)" \
  -f lavfi -i "$(chord 220 277 20)" -f lavfi -i "$(chord 330 415 20)" \
  -i "$work/fra.srt" -i "$work/eng.srt" \
  -map 0 -map 1 -map 2 -map 3 -map 4 \
  $x264 -crf 30 -g 50 -c:a libopus -b:a 24k -ac 1 -c:s srt \
  -metadata title='The Lamp at Grey Point' \
  -metadata:s:a:0 language=fra -metadata:s:a:0 title='Français' \
  -metadata:s:a:1 language=eng -metadata:s:a:1 title='English' \
  -metadata:s:s:0 language=fra -metadata:s:s:1 language=eng \
  -disposition:a:0 default -disposition:s:0 0 film.mkv

# Live loops: 8 s hold a whole number of frames of picture (200) and of sound (375).
loop() {
  ffmpeg $quiet \
    -f lavfi -i "$(picture "$2" "$3" "$4" 8)" -f lavfi -i "$(chord "$5" "$6" 9)" \
    $x264 -crf 30 -g 50 -bf 0 -c:a aac -b:a 32k -ac 1 -frames:a 375 \
    -muxdelay 0 -muxpreload 0 -f mpegts "$1.mpegts"
}
loop harbour 'Harbour' 0x0b3954 0x5bc0be 196 294
loop meadow 'Meadow' 0x2d6a4f 0xd9ae61 262 392
loop evening 'Evening' 0x3c1642 0xd1495b 175 220

# The same as HLS, cut every 2 s. Served as ".ts", which among our files means TypeScript.
ffmpeg $quiet -i evening.mpegts -c copy -f hls -hls_time 2 -hls_list_size 0 -hls_playlist_type vod \
  -hls_segment_filename 'hls_%d.ts' hls.m3u8
for part in hls_*.ts; do mv "$part" "${part%.ts}.mpegts"; done

# Films and episodes of six minutes: a still picture with a clock, so that they weigh little.
ffmpeg $quiet \
  -f lavfi -i "color=c=0x16324f:s=640x360:r=10:d=360,\
drawtext=text='%{pts\\:gmtime\\:0\\:%M\\\\\\:%S}':fontcolor=white:fontsize=64:x=(w-tw)/2:y=(h-th)/2" \
  -f lavfi -i "$(chord 220 277 360)" \
  $x264 -crf 34 -g 50 -c:a libopus -b:a 6k -ac 1 -metadata:s:a:0 language=eng six_minutes.mkv

# Interlaced television: each picture is two halves, 20 ms apart, and the bar moves from one to the next.
ffmpeg $quiet \
  -f lavfi -i 'color=c=0x16324f:s=320x192:r=50:d=2' -f lavfi -i 'color=c=white:s=40x192:r=50:d=2' \
  -filter_complex "overlay=x='mod(8*n,280)',interlace=lowpass=off" \
  $x264 -crf 30 -g 50 -bf 0 -flags +ildct+ilme -f mpegts interlaced.mpegts

# As phones make films: the picture lies, and a mark tells by how many degrees to turn it clockwise.
ffmpeg $quiet -f lavfi -i 'color=white:s=64x72:d=0.2,pad=128:72:color=black' -frames:v 1 \
  $x264 -fflags +bitexact "$work/lying.mp4"
for angle in 90 180 270; do
  ffmpeg $quiet -i "$work/lying.mp4" -c copy -fflags +bitexact \
    -metadata:s:v rotate=$((360 - angle)) "phone_$angle.mp4"
done
