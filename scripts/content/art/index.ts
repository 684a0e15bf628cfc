import { backgrounds } from './backgrounds';
import { creatures } from './creatures';
import type { Picture } from './draw';
import { hero } from './hero';
import { controls, items } from './items';
import { space } from './space';
import { terrain } from './terrain';

/** Every picture that games can use, by the name of its file. */
export const pictures: Readonly<Record<string, Picture>> = {
  ...hero,
  ...creatures,
  ...items,
  ...terrain,
  ...backgrounds,
  ...space,
  ...controls,
};
