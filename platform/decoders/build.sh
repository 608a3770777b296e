#!/usr/bin/env bash
# Builds the decoder libraries, the colour converter and the decoders for tests anew. Needs Debian 12's
# emscripten and dpkg-dev. The same sources give the same files, which are committed.
set -euo pipefail
HERE=$(cd "$(dirname "$0")" && pwd)
ROOT=$HERE/../..
WORK=$ROOT/.cache/decoders
OUT=$ROOT/platform/web-service/static-content/files/decoders
TESTING=$ROOT/player/testing/decoders
export NODE_PATH=/usr/share/nodejs # where Debian keeps emscripten's own packages

rm -rf "$WORK"
mkdir -p "$WORK/shim" "$OUT/265" "$OUT/vq265" "$TESTING"
cd "$WORK"
dpkg-source --no-check -x "$HERE"/libde265/*.dsc src # applies Debian's security patches too
patch -d src -p1 < "$HERE/faster-transform.patch"

cat > shim/cpuid.h <<'H'
#pragma once
static inline int __get_cpuid(unsigned, unsigned* a, unsigned* b, unsigned* c, unsigned* d)
{ *a = *b = 0; *c = 1u << 19; *d = 1u << 25; return 1; }   // "SSE4.1 is there": -msimd128 emulates it
H
cat > zeronew.cc <<'C'
#include <cstdlib>
#include <new>    // libde265 compares parameter sets with fields it never set: fresh memory must be zero
void* operator new(std::size_t n) { void* p = std::calloc(1, n ? n : 1); if (!p) std::abort(); return p; }
void operator delete(void* p) noexcept { std::free(p); }
C

SOURCES="alloc_pool bitstream cabac configparam contextmodel de265 deblock decctx dpb fallback-dct fallback-motion
  fallback image intrapred md5 motion nal-parser nal pps quality refpic sao scan sei slice sps threads transform
  util visualize vps vui"
MODULE="-O3 -sMODULARIZE=1 -sENVIRONMENT=web,worker,node -sFILESYSTEM=0 -sALLOW_MEMORY_GROWTH=1"
DECODER="$MODULE -sINITIAL_MEMORY=64MB -sMAXIMUM_MEMORY=2GB"

exported() { # exported NAME...: as the linker wants them
  local names
  names=$(printf ,_%s malloc free "$@")
  echo "${names#,}"
}
SHIPPED=$(exported \
  de265_{new_decoder,free_decoder,start_worker_threads,set_parameter_bool,push_NAL,push_end_of_NAL,push_end_of_frame,flush_data,reset,decode,isOK,get_number_of_NAL_units_pending,get_next_picture,get_image_width,get_image_height,get_chroma_format,get_bits_per_pixel,get_image_plane,get_image_PTS} \
  VQ265{DecoderCreate,DecoderDestroy,DecodeFrame,DecodeFlush,DecoderGetDecodedFrame,DecoderReturnDecodedFrame})
TESTED=$(exported \
  QRX{DecoderCreate,DecoderDestroy,DecodeFrame,DecodeFlush,DecoderGetDecodedFrame,DecoderReturnDecodedFrame,DecoderPostProcess} \
  qrx30dec_{create,destroy,decode,unref_frame,export_params,alloc_decode_memory,free_decode_memory})

build() { # build VARIANT SIMD THREADS
  local objects=$WORK/objects$1 files=$SOURCES threads="" runtime=getValue,setValue
  local open=265/vesk-dec265$1-10 closed=vq265/libvq265dec$1-4 end
  local compile="-O3 -DNDEBUG -DHAVE_POSIX_MEMALIGN -DHAVE_MALLOC_H -std=gnu++11 -w"
  compile="$compile -I$WORK/src -I$WORK/src/libde265 -I$WORK/shim"
  if [ "$2" = 1 ]; then
    compile="$compile -msimd128 -msse4.1 -DHAVE_SSE4_1"
    files="$files x86/sse x86/sse-motion x86/sse-dct"
  fi
  if [ "$3" = 1 ]; then
    compile="$compile -pthread"
    threads="-pthread -sPTHREAD_POOL_SIZE=8 -Wno-pthreads-mem-growth"
    runtime=$runtime,PThread
  fi
  mkdir -p "$objects"
  {
    for file in $files; do echo "$WORK/src/libde265/$file.cc"; done
    echo "$WORK/zeronew.cc"
    echo "$HERE/tz265.cc"
    if [ -z "$1" ]; then echo "$HERE/qrx.cc"; fi
  } | xargs -P"$(nproc)" -I{} sh -c "em++ $compile -c {} -o $objects/\$(basename {} .cc).o"

  if [ -z "$1" ]; then
    em++ "$objects"/*.o -o qrx.js $DECODER -sEXPORT_NAME=DecoderForTests \
      -sEXPORTED_FUNCTIONS="$TESTED" -sEXPORTED_RUNTIME_METHODS="$runtime"
    cp qrx.wasm "$TESTING/qrx.wasm"
    sed "s/DecoderForTests/QRXDecoder/g" qrx.js > "$TESTING/qrx.js"
    sed "s/DecoderForTests/QRX30/g" qrx.js > "$TESTING/qrx30.js"
    rm "$objects/qrx.o"
  fi
  em++ "$objects"/*.o -o "$OUT/$open.js" $DECODER $threads -sEXPORT_NAME=VeskDec265 \
    -sEXPORTED_FUNCTIONS="$SHIPPED" -sEXPORTED_RUNTIME_METHODS="$runtime"
  # One module holds both libraries; only the factory's name differs.
  cp "$OUT/$open.wasm" "$OUT/$closed.wasm"
  for end in js worker.js; do
    if [ -f "$OUT/$open.$end" ]; then
      sed "s/VeskDec265/TZ265/g; s/vesk-dec265$1-10/libvq265dec$1-4/g" "$OUT/$open.$end" > "$OUT/$closed.$end"
    fi
  done
}
build "" 0 0
build -simd 1 0
build -threads 0 1
build -simd-threads 1 1
rm "$OUT"/*/*-simd-[0-9]*.js "$OUT"/*/*-simd-threads-*.worker.js # these builds use the others' scripts
chmod 644 "$OUT"/*/* "$TESTING"/*
cp src/COPYING "$OUT/LICENCE.libde265.txt"

emcc "$HERE/converter.c" -o converter.js $MODULE -sEXPORT_NAME=VeskYUV2RGB -sINITIAL_MEMORY=96MB \
  -sEXPORTED_FUNCTIONS=_malloc,_free,_get_map_ptr,_yuv2rgb

node "$HERE/write-generated.mjs" "$OUT" "$WORK" "$ROOT/player/decode"
