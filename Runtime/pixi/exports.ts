/**
 * What the scripts of extensions can import from 'pixi.js': in a game they find it here, on `vnrt.pixi`. Add what a new
 * one needs; unused exports stay out of every exported game.
 */
export {
  BitmapText,
  BlurFilter,
  Color,
  Container,
  defaultFilterVert,
  Filter,
  Geometry,
  GlProgram,
  Graphics,
  ImageSource,
  Matrix,
  Mesh,
  MeshGeometry,
  Particle,
  ParticleContainer,
  Point,
  Rectangle,
  RenderTexture,
  Shader,
  Sprite,
  Text,
  TextStyle,
  Texture,
  TextureSource,
  TilingSprite,
  UniformGroup,
  WebGLRenderer,
} from 'pixi.js';
