/*
 * Describes one image by name, with two built-in points, a list of further points and the polygons
 * of a collision mask. The origin and center are kept apart from the list: lookups by name search
 * all of them, while adding and deleting touch only the list. Saving gives a plain record and
 * loading fills the existing objects from one. Cloning is the two in a row, so a field that save
 * leaves out would be lost in clones too.
 */
import { Vector } from '../../../binding/collections';
import { itemNamed, positionOf, removeNamed, replaceAll } from '../../../binding/namedList';
import {
  type Json,
  type JsonRecord,
  readBoolean,
  readItems,
  readList,
  readNumber,
  readRecord,
  readString,
  readWithin,
} from '../../../serialization/json';
import { loaded, SerializableObject } from '../../../serialization/SerializableObject';
import type { FrameData } from '../../../tables/savedFormat';
import { Polygon2d, VectorPolygon2d } from '../../geometry/Polygon2d';
import { Point } from './Point';

/** One image of an animation, with its points and its collision mask. */
export class Sprite extends SerializableObject {
  image = '';
  /**
   * Lookups go by these two names. The saved record says 'origine' and 'centre' instead, which
   * load doesn't read back.
   */
  readonly origin = new Point('Origin');
  readonly center = new Point('Center');
  /** Whether the center is the middle of the image. */
  hasDefaultCenter = true;
  readonly points: Point[] = [];
  /** Whether the collision mask is the whole image; the polygons stay for when it isn't. */
  hasFullImageMask = true;
  readonly collisionMask = new VectorPolygon2d();

  getImageName(): string {
    return this.image;
  }
  setImageName(name: string): void {
    this.image = name;
  }

  getOrigin(): Point {
    return this.origin;
  }
  getCenter(): Point {
    return this.center;
  }
  isDefaultCenterPoint(): boolean {
    return this.hasDefaultCenter;
  }
  setDefaultCenterPoint(isDefault: boolean): void {
    this.hasDefaultCenter = isDefault;
  }
  getAllNonDefaultPoints(): Vector<Point> {
    // Spreads the points into a new array, so adding to or removing from the vector doesn't change
    // the sprite's list.
    return new Vector([...this.points]);
  }
  hasPoint(name: string): boolean {
    return positionOf([this.origin, this.center, ...this.points], name) >= 0;
  }
  getPoint(name: string): Point {
    return itemNamed([this.origin, this.center, ...this.points], name, 'point');
  }
  addPoint(point: Point): void {
    // Copies the point through its record, so later changes to the given one don't reach the
    // sprite. The name isn't compared with the present ones: a caller that needs it to be unique
    // asks hasPoint first.
    this.points.push(loaded(new Point(), point.save()));
  }
  delPoint(name: string): void {
    removeNamed(this.points, name);
  }

  isFullImageCollisionMask(): boolean {
    return this.hasFullImageMask;
  }
  setFullImageCollisionMask(isFullImage: boolean): void {
    this.hasFullImageMask = isFullImage;
  }
  getCustomCollisionMask(): VectorPolygon2d {
    return this.collisionMask;
  }
  /**
   * Replaces the polygons but leaves hasFullImageMask alone, so a caller that wants them used must
   * also call setFullImageCollisionMask(false).
   */
  setCustomCollisionMask(mask: VectorPolygon2d): void {
    // The mask can be this sprite's own.
    const polygons = [...mask.items];
    this.collisionMask.clear();
    for (const polygon of polygons) this.collisionMask.push_back(polygon);
  }

  clone(): Sprite {
    return loaded(new Sprite(), this.save());
  }

  /**
   * The mask flag is stored inverted: a full image mask is saved as hasCustomCollisionMask false.
   * The polygons are written in both cases, so they survive a save or a clone while they are out
   * of use.
   */
  save(): FrameData {
    return {
      image: this.image,
      points: this.points.map((point) => point.save()),
      originPoint: { name: 'origine', x: this.origin.x, y: this.origin.y },
      centerPoint: { name: 'centre', x: this.center.x, y: this.center.y, automatic: this.hasDefaultCenter },
      hasCustomCollisionMask: !this.hasFullImageMask,
      customCollisionMask: this.collisionMask.items.map(({ vertices }) =>
        vertices.items.map(({ x, y }) => ({ x, y })),
      ),
    };
  }
  load(data: JsonRecord): void {
    const center = readRecord(data, 'centerPoint');
    this.image = readString(data, 'image');
    replaceAll(
      this.points,
      readList(data, 'points', (item) => loaded(new Point(), item)),
    );
    // The origin and center are moved in place rather than replaced, so a point that getOrigin or
    // getCenter returned earlier still belongs to the sprite.
    placePoint(this.origin, data, 'originPoint');
    placePoint(this.center, data, 'centerPoint');
    // Records without this key count as having the default center, like a new sprite.
    this.hasDefaultCenter = readBoolean(center, 'automatic', true);
    this.hasFullImageMask = !readBoolean(data, 'hasCustomCollisionMask');
    const polygons = readWithin('customCollisionMask', () => readPolygons(data['customCollisionMask']));
    replaceAll(this.collisionMask.items, polygons);
  }

  protected override destroyChildren(): void {
    replaceAll(this.points, []);
    for (const child of [this.origin, this.center, this.collisionMask]) child.destroy();
  }
}

/**
 * Both coordinates are read before either is assigned, so one that fails to read leaves the point
 * where it was. The name in the record is ignored.
 */
function placePoint(point: Point, data: JsonRecord, key: string): void {
  const position = readRecord(data, key);
  readWithin(key, () => Object.assign(point, { x: readNumber(position, 'x'), y: readNumber(position, 'y') }));
}

/** A mask is a list of polygons, which are lists of corners. */
function readPolygons(mask: Json): Polygon2d[] {
  // Anything but an array, such as a missing key, gives no polygons. A mask
  // [[{x:0,y:0},{x:4,y:0},{x:4,y:4}]] gives one polygon with three corners.
  const polygons = Array.isArray(mask) ? mask : [];
  return polygons.map((polygon, index) =>
    readWithin(`[${index}]`, () =>
      Polygon2d.from(
        readItems(polygon, (vertex) => ({ x: readNumber(vertex, 'x'), y: readNumber(vertex, 'y') })),
      ),
    ),
  );
}
