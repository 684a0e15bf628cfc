/*
 * Draws a layer's decals and particles as flat quads in one mesh with buffers of fixed size,
 * beside a light for flashes. On each update the CPU places four corners per particle, facing the
 * camera, lying on a surface or stretched along a tail, and packs colour, opacity and shape into
 * vertex attributes. The shaders paint the shape from the corner coordinates, so no textures are
 * involved. The owner has to add the group to a scene, and dispose takes it out again.
 */
import { clamp } from '@runtime/engine';
import {
  BufferAttribute,
  BufferGeometry,
  Color,
  DoubleSide,
  Group,
  Mesh,
  PointLight,
  ShaderMaterial,
  Vector3,
} from 'three';
import { type getCameraPose, right, rotate, turnAlong, up } from '../../internal/space';
import { type LayerParticles, mostParticles, type Particle } from './particles';

/**
 * The fragment shader tells these apart by limits halfway between them (0.5, 1.5 and so on), and
 * whatever is above 3.5 is drawn as a beam. A new shape needs a branch there too.
 */
const shapeNumbers: Record<Particle['shape'], number> = { puff: 0, chip: 1, hole: 2, star: 3, beam: 4 };
const corners = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const;

const vertexShader = `
  attribute vec4 tint;
  attribute vec4 look;
  varying vec4 vTint;
  varying vec4 vLook;
  void main() {
    vTint = tint;
    vLook = look;
    gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  }`;

/** `look` is the corner, the shape, and 1 for a glow. With premultiplied alpha, one draw call both covers and adds. */
const fragmentShader = `
  varying vec4 vTint;
  varying vec4 vLook;
  void main() {
    float away = length(vLook.xy);
    float angle = atan(vLook.y, vLook.x);
    float cover = 1.0;
    if (vLook.z < 0.5) cover = 1.0 - smoothstep(0.1, 1.0, away);
    else if (vLook.z < 1.5) cover = 1.0;
    else if (vLook.z < 2.5) cover = max(1.0 - smoothstep(0.35, 0.45, away), 0.5 - smoothstep(0.3, 1.3 + 0.2 * sin(7.0 * angle), away));
    else if (vLook.z < 3.5) cover = 1.5 * (1.0 - smoothstep(0.0, 0.7 + 0.3 * sin(5.0 * angle), away));
    else cover = 1.0 - vLook.y * vLook.y;
    gl_FragColor = vec4(vTint.rgb, 1.0);
    #include <colorspace_fragment>
    gl_FragColor = vec4(gl_FragColor.rgb, 1.0 - vLook.w) * max(cover, 0.0) * vTint.a;
  }`;

/** Draws the particles of a layer as one mesh. */
export class ParticlesView {
  readonly group = new Group();
  /** Always there: adding a light would compile all materials again. */
  private readonly light = new PointLight(0xffffff, 0, 1, 0);
  private readonly geometry = new BufferGeometry();
  /**
   * Four corners of three numbers make 12 per particle; tints and looks have four numbers per
   * corner, so 16.
   */
  private readonly positions = new BufferAttribute(new Float32Array(12 * mostParticles), 3);
  private readonly tints = new BufferAttribute(new Float32Array(16 * mostParticles), 4);
  private readonly looks = new BufferAttribute(new Float32Array(16 * mostParticles), 4);
  private readonly material = new ShaderMaterial({
    vertexShader,
    fragmentShader,
    transparent: true,
    premultipliedAlpha: true,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -2,
  });

  constructor() {
    // Two triangles per quad: quad 2 owns vertices 8 to 11 and gets 8, 9, 10 and 8, 10, 11. The
    // index stays as it is; updates change the draw range instead.
    this.geometry
      .setAttribute('position', this.positions)
      .setAttribute('tint', this.tints)
      .setAttribute('look', this.looks)
      .setIndex(
        Array.from({ length: mostParticles }, (_, quad) =>
          [0, 1, 2, 0, 2, 3].map((corner) => 4 * quad + corner),
        ).flat(),
      );
    // Culling would rely on a bounding sphere that three.js works out once, while the positions
    // change with each update.
    this.group.add(
      Object.assign(new Mesh(this.geometry, this.material), { frustumCulled: false, renderOrder: 1 }),
      this.light,
    );
  }

  update({ decals, particles, light }: LayerParticles, camera: ReturnType<typeof getCameraPose>): void {
    this.light.position.copy(light.position);
    this.light.color.set(light.color);
    this.light.intensity = light.strength;
    // To three.js a distance of 0 means a light without limit, hence the minimum.
    this.light.distance = Math.max(1, light.reach);

    // Decals come first, so above the limit it is the last particles that are dropped.
    const all = [...decals, ...particles].slice(0, mostParticles);
    // Set before the early return, or the quads of the previous frame would stay visible.
    this.geometry.setDrawRange(0, 6 * all.length);
    if (all.length === 0) return;
    const [cameraRight, cameraUp] = [rotate(right, camera.rotation), rotate(up, camera.rotation)];
    const [along, across, middle, corner] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
    const color = new Color();
    for (const [index, particle] of all.entries()) {
      const { position, normal, tail, age, life, fadesFrom } = particle;
      const half = particle.size / 2;
      middle.copy(position);
      if (tail) {
        // The quad runs from the position to the tip of the tail: with a tail of 10 its middle is
        // at 5, and `along` reaches 5 both ways. The cross product with the line of sight turns
        // its flat side to the camera.
        middle.add(along.copy(tail).divideScalar(2));
        across.subVectors(middle, camera.eye).cross(tail).setLength(half);
      } else if (normal) {
        const turn = turnAlong(normal);
        along.copy(right).applyQuaternion(turn).multiplyScalar(half);
        across.copy(up).applyQuaternion(turn).multiplyScalar(half);
      } else {
        // Spin also sets the angle at age 0, so particles with different spins don't start out
        // aligned.
        const angle = particle.spin * (1 + age);
        const [cos, sin] = [half * Math.cos(angle), half * Math.sin(angle)];
        along.copy(cameraRight).multiplyScalar(cos).addScaledVector(cameraUp, sin);
        across.copy(cameraUp).multiplyScalar(cos).addScaledVector(cameraRight, -sin);
      }
      color.set(particle.color);
      // Full until the share `fadesFrom` of its life, then down to 0. With a life of 2 and
      // `fadesFrom` 0.8, the factor is 1 at age 1.6 and 0.5 at 1.8. A life of 0 never fades.
      const opacity =
        particle.opacity * (life > 0 ? clamp((1 - age / life) / Math.max(0.001, 1 - fadesFrom), 0, 1) : 1);
      for (const [offset, [u, v]] of corners.entries()) {
        const vertex = 4 * index + offset;
        corner.copy(middle).addScaledVector(along, u).addScaledVector(across, v);
        this.positions.setXYZ(vertex, corner.x, corner.y, corner.z);
        this.tints.setXYZW(vertex, color.r, color.g, color.b, opacity);
        this.looks.setXYZW(vertex, u, v, shapeNumbers[particle.shape], Number(particle.glows));
      }
    }
    for (const attribute of [this.positions, this.tints, this.looks]) {
      attribute.addUpdateRange(0, 4 * all.length * attribute.itemSize);
      attribute.needsUpdate = true;
    }
  }

  dispose(): void {
    this.group.removeFromParent();
    this.geometry.dispose();
    this.material.dispose();
    this.light.dispose();
  }
}
