/** The program that turns three planes into colours. */

export const VERTEX_SHADER = `
precision lowp float;
attribute vec2 aPosition;
attribute vec2 aLumaPosition;
attribute vec2 aChromaPosition;
uniform mat3 uMatrix;
varying vec2 vLumaPosition;
varying vec2 vChromaPosition;

void main() {
  vLumaPosition = aLumaPosition;
  vChromaPosition = aChromaPosition;
  gl_Position = vec4((uMatrix * vec3(aPosition, 1.0)).xy, 0.0, 1.0);
}`;

/**
 * Above 8 bits a sample comes in two bytes, the low one as luminance and the high one as alpha. Such
 * pictures are taken for HDR: PQ (SMPTE ST 2084) when they say so, else HLG (ITU-R BT.2100).
 */
export const FRAGMENT_SHADER = `
precision lowp float;
varying vec2 vLumaPosition;
varying vec2 vChromaPosition;
uniform sampler2D uTextureY;
uniform sampler2D uTextureCb;
uniform sampler2D uTextureCr;
uniform vec3 uColorCovYOffset;
uniform mat3 uColorConversion;
uniform int uColorTrc;
uniform int uBitsPerPixel;

const int PQ = 16;

float deepSample(vec4 texel) {
  return (texel.r + 256.0 * texel.a) / pow(2.0, float(uBitsPerPixel - 8));
}

vec3 toRgb(vec3 yuv) {
  vec3 moved = yuv + uColorCovYOffset;
  return vec3(
    dot(moved, uColorConversion[0]),
    dot(moved, uColorConversion[1]),
    dot(moved, uColorConversion[2]));
}

vec3 toneMapPq(vec3 rgb) {
  vec3 root = pow(max(rgb, 1e-10), vec3(1.0 / 78.84375));
  vec3 light = 10000.0 *
    pow(max(root - 0.8359375, 0.0) / (18.8515625 - 18.6875 * root), vec3(1.0 / 0.1593017578125));
  vec3 x = light * 0.001;
  vec3 y = x * (2.51 * x + 0.03) / (x * (1.23 * x + 0.59) + 0.14) / 1.3;
  y = pow(y, vec3(0.555555555556)) * exp2(y) / 2.0;
  float gray = (y.r + y.g + y.b) / 2.0;
  return y + (1.5 * y - gray) * 0.12;
}

float hlgLight(float x) {
  return x < 0.5 ? x * x / 3.0 : (exp((x - 0.55991073) / 0.17883277) + 0.28466892) / 12.0;
}

vec3 toneMapHlg(vec3 rgb) {
  vec3 light = vec3(hlgLight(rgb.r), hlgLight(rgb.g), hlgLight(rgb.b));
  float luminance = dot(light, vec3(0.2627, 0.6780, 0.0593));
  return pow(light * pow(luminance, 0.2), vec3(1.0 / 1.3));
}

// Rows of BT.2087, from BT.2020 to BT.709.
vec3 toBt709(vec3 rgb) {
  return vec3(
    dot(rgb, vec3(1.6605, -0.5876, -0.0728)),
    dot(rgb, vec3(-0.1246, 1.1329, -0.0083)),
    dot(rgb, vec3(-0.0182, -0.1006, 1.1187)));
}

float bt709Curve(float x) {
  return x < 0.018 ? 4.5 * x : 1.099 * pow(x, 0.45) - 0.099;
}

void main() {
  vec4 y = texture2D(uTextureY, vLumaPosition);
  vec4 cb = texture2D(uTextureCb, vChromaPosition);
  vec4 cr = texture2D(uTextureCr, vChromaPosition);
  if (uBitsPerPixel <= 8) {
    gl_FragColor = vec4(clamp(toRgb(vec3(y.r, cb.r, cr.r)), 0.0, 1.0), 1.0);
    return;
  }
  vec3 rgb = toRgb(vec3(deepSample(y), deepSample(cb), deepSample(cr)));
  vec3 light = toBt709(uColorTrc == PQ ? toneMapPq(rgb) : toneMapHlg(rgb));
  gl_FragColor = vec4(bt709Curve(light.r), bt709Curve(light.g), bt709Curve(light.b), 1.0);
}`;
