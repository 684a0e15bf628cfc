function parseImageName(name: string) {
  const baseName = name.slice(name.lastIndexOf('/') + 1).replace(/\.[^.]*$/, '');
  const suffix = /(\d+)$|\((\d+)\)$/.exec(baseName);
  const stem = baseName.slice(0, suffix?.index).replace(/^[ _.-]+|[ _.-]+$/g, '');
  return { name, stem, frameNumber: Number(suffix?.[1] ?? suffix?.[2] ?? 0) };
}

const getNumericOrder = (name: string) => (/^(0|[1-9]\d*)$/.test(name) ? Number(name) : Number.MAX_VALUE);

/** Ends between words: "hero_walk" and "hero_wait" share "hero_", not "hero_wa". */
function findCommonPrefix(stems: readonly string[]): string {
  let prefix = stems[0] ?? '';
  const fits = (stem: string) =>
    stem.startsWith(prefix) && !(/\p{L}$/u.test(prefix) && /^\p{Ll}/u.test(stem.slice(prefix.length)));
  while (!stems.every(fits)) prefix = prefix.slice(0, -1);
  return prefix;
}

/** Guesses animations from names such as hero_walk_1.png. Returns the images of each, in the order of their numbers. */
export function groupImagesIntoAnimations(imageNames: readonly string[]): Map<string, string[]> {
  const images = imageNames.map(parseImageName);
  const prefix = findCommonPrefix(images.map(({ stem }) => stem));

  const animationNames = [...new Set(images.map(({ stem }) => stem.slice(prefix.length)))];
  animationNames.sort((a, b) => getNumericOrder(a) - getNumericOrder(b));
  const groups = new Map(animationNames.map((name): [string, string[]] => [name, []]));
  for (const { name, stem } of images.sort((a, b) => a.frameNumber - b.frameNumber))
    groups.get(stem.slice(prefix.length))!.push(name);
  return groups;
}
