/** The behavior that uses resources which nothing names: the normal maps of its object's images. */
export const normalMapBehaviorType = 'Lighting2D::NormalMap';

/** "hero.png" has "hero_n.png". */
export const getNormalMapName = (imageName: string, suffix: string): string =>
  imageName.replace(/(\.[^./\\]+)?$/, (ending) => suffix + ending);
