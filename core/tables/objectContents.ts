/*
 * What the built-in objects store under `content`, with what a new object has. Files may lack the settings that were
 * added after them: these then have the values here, in the editor as in games.
 */

export const newText = {
  text: 'Text',
  font: '',
  characterSize: 20,
  color: '0;0;0',
  bold: false,
  italic: false,
  /** 0 leaves it to the font. */
  lineHeight: 0,
  textAlignment: 'left',
  verticalTextAlignment: 'top',
  isOutlineEnabled: false,
  outlineColor: '255;255;255',
  outlineThickness: 2,
  isShadowEnabled: false,
  shadowColor: '0;0;0',
  shadowOpacity: 127,
  shadowDistance: 4,
  shadowAngle: 90,
  shadowBlurRadius: 2,
};

export const newPanelSprite = {
  texture: '',
  width: 32,
  height: 32,
  leftMargin: 0,
  topMargin: 0,
  rightMargin: 0,
  bottomMargin: 0,
  tiled: true,
};

export const newTiledSprite = {
  texture: '',
  width: 32,
  height: 32,
};

export const newShapePainter = {
  fillColor: '255;255;255',
  fillOpacity: 255,
  outlineColor: '0;0;0',
  outlineOpacity: 255,
  outlineSize: 1,
  absoluteCoordinates: false,
  clearBetweenFrames: true,
  antialiasing: 'none',
};

/** Angles are in degrees, forces and gravity in pixels per second, lifetimes in seconds, sizes in percent. */
export const newParticleEmitter = {
  rendererType: 'Point',
  /** Radius of a circle, length of a line or width of an image. */
  rendererParam1: 3,
  /** Thickness of a line or height of an image. */
  rendererParam2: 1,
  particleTexture: '',
  additive: true,
  particleColor1: '255;51;51',
  particleColor2: '255;255;0',
  particleAlpha1: 204,
  particleAlpha2: 100,
  particleSize1: 100,
  particleSize2: 100,
  particleAngle1: 0,
  particleAngle2: 0,
  particleLifeTimeMin: 0.5,
  particleLifeTimeMax: 2.5,
  flow: 45,
  tank: -1,
  maxParticleNb: 300,
  zoneRadius: 3,
  coneSprayAngle: 30,
  emitterForceMin: 45,
  emitterForceMax: 85,
  jumpForwardInTimeOnCreation: 0,
  destroyWhenNoParticles: true,
  particleGravityX: 0,
  particleGravityY: -100,
};
