type Box = readonly [from: readonly number[], to: readonly number[]];

/** The six sides of a box, each with four corners. */
function makeSides([from, to]: Box): { positions: number[]; normals: number[] } {
  const positions: number[] = [];
  const normals: number[] = [];
  for (const axis of [0, 1, 2])
    for (const isFar of [false, true]) {
      const [a, b] = [(axis + 1) % 3, (axis + 2) % 3] as const;
      const corners = [
        [0, 0],
        [1, 0],
        [1, 1],
        [0, 1],
      ];
      for (const [u, v] of isFar ? corners : corners.reverse()) {
        const corner = [0, 0, 0];
        corner[axis] = (isFar ? to : from)[axis]!;
        corner[a] = (u ? to : from)[a]!;
        corner[b] = (v ? to : from)[b]!;
        positions.push(...corner);
        normals.push(...[0, 1, 2].map((i) => (i === axis ? (isFar ? 1 : -1) : 0)));
      }
    }
  return { positions, normals };
}

/** A model file made of coloured boxes. The clip "Jump" lifts all of them by 2 in a second. One with a name is a part of its own. */
export function makeModel(boxes: { box: Box; color: [number, number, number]; name?: string }[]): string {
  const data: number[] = [];
  const bufferViews: object[] = [];
  const accessors: object[] = [];
  const add = (numbers: number[], type: string, count: number): number => {
    bufferViews.push({ buffer: 0, byteOffset: data.length * 4, byteLength: numbers.length * 4 });
    data.push(...numbers);
    const size = numbers.length / count;
    const column = (index: number) => numbers.filter((_, place) => place % size === index);
    const range = (pick: (...values: number[]) => number) =>
      Array.from({ length: size }, (_, index) => pick(...column(index)));
    accessors.push({
      bufferView: accessors.length,
      componentType: 5126,
      count,
      type,
      min: range(Math.min),
      max: range(Math.max),
    });
    return accessors.length - 1;
  };
  const corners = [0, 1, 2, 0, 2, 3];
  const primitives = boxes.map(({ box }, material) => {
    const { positions, normals } = makeSides(box);
    const spread = (from: number[]) =>
      [0, 1, 2, 3, 4, 5].flatMap((side) =>
        corners.flatMap((corner) => from.slice((side * 4 + corner) * 3, (side * 4 + corner) * 3 + 3)),
      );
    return {
      attributes: {
        POSITION: add(spread(positions), 'VEC3', 36),
        NORMAL: add(spread(normals), 'VEC3', 36),
      },
      material,
    };
  });
  const times = add([0, 1], 'SCALAR', 2);
  const places = add([0, 0, 0, 0, 2, 0], 'VEC3', 2);
  const named = boxes.flatMap(({ name }, index) => (name ? [{ name, primitives: [primitives[index]] }] : []));
  const bytes = Buffer.from(new Float32Array(data).buffer);
  return JSON.stringify({
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [
      { mesh: 0, children: named.map((_, index) => index + 1) },
      ...named.map(({ name }, index) => ({ name, mesh: index + 1 })),
    ],
    meshes: [
      { primitives: primitives.filter((_, index) => !boxes[index]!.name) },
      ...named.map(({ primitives }) => ({ primitives })),
    ],
    materials: boxes.map(({ color }) => ({
      pbrMetallicRoughness: { baseColorFactor: [...color, 1], metallicFactor: 0.8 },
    })),
    animations: [
      {
        name: 'Jump',
        samplers: [{ input: times, output: places }],
        channels: [{ sampler: 0, target: { node: 0, path: 'translation' } }],
      },
    ],
    bufferViews,
    accessors,
    buffers: [
      {
        byteLength: bytes.length,
        uri: `data:application/octet-stream;base64,${bytes.toString('base64')}`,
      },
    ],
  });
}
