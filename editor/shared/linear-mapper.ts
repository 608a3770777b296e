type Range = readonly [start: number, end: number];

export interface LinearMapper {
  map(value: number): number;
  unmap(value: number): number;
}

/** Maps one range onto the other, and back. Values outside are mapped likewise. */
export function createLinearMapper([a, b]: Range, [c, d]: Range): LinearMapper {
  return {
    map: (value) => c + ((value - a) * (d - c)) / (b - a),
    unmap: (value) => a + ((value - c) * (b - a)) / (d - c),
  };
}
