/*
 * Describes units as products of base units raised to powers, and keeps a fixed table of the ones
 * on offer. The static methods hand out shared instances from this table, by index, by name or
 * through a getter of their own. Lookups that fail give one shared undefined unit, which is
 * recognized by identity. Labels, descriptions and words are stored untranslated and pass through
 * `translate` at each read. The constants stand below the class, so the static methods work once
 * the whole module has been evaluated.
 */
import { BoundObject } from '../binding/BoundObject';
import { translate } from '../binding/translation';

/** A unit that others are made of: `px`, `s`... */
export class MeasurementBaseUnit extends BoundObject {
  constructor(readonly symbol: string) {
    super();
  }
  getSymbol(): string {
    return this.symbol;
  }
}

interface UnitElement {
  readonly base: MeasurementBaseUnit;
  /**
   * An exponent, negative for a unit that divides: an acceleration has `px` with 1 and `s` with
   * -2.
   */
  readonly power: number;
}

/** The unit of a number property, as editors show it next to the field. */
export class MeasurementUnit extends BoundObject {
  constructor(
    readonly name = '',
    readonly label = '',
    readonly description = '',
    readonly elements: readonly UnitElement[] = [],
    readonly elementsWithWords = '',
  ) {
    super();
  }

  getName(): string {
    return this.name;
  }
  getLabel(): string {
    return translate(this.label);
  }
  getDescription(): string {
    return translate(this.description);
  }
  getElementsWithWords(): string {
    return translate(this.elementsWithWords);
  }
  getElementsCount(): number {
    return this.elements.length;
  }
  getElementBaseUnit(index: number): MeasurementBaseUnit {
    return this.elementAt(index).base;
  }
  getElementPower(index: number): number {
    return this.elementAt(index).power;
  }
  /** Whether no unit was declared. */
  isUndefined(): boolean {
    // Compares identity, not content: another unit built without arguments would count as
    // declared. `Dimensionless` has no elements either, yet it is a declared unit.
    return this === undefinedUnit;
  }
  private elementAt(index: number): UnitElement {
    const element = this.elements[index];
    // Throws instead of giving a fallback: `Dimensionless` has no element 0, so callers must stay
    // below `getElementsCount()`.
    if (!element) throw new RangeError(`The unit "${this.name}" has no element ${index}.`);
    return element;
  }

  static getUndefined(): MeasurementUnit {
    return undefinedUnit;
  }
  static getDegreeAngle(): MeasurementUnit {
    return units.DegreeAngle;
  }
  static getSecond(): MeasurementUnit {
    return units.Second;
  }
  static getPixel(): MeasurementUnit {
    return units.Pixel;
  }
  static getPixelSpeed(): MeasurementUnit {
    return units.PixelSpeed;
  }
  static getPixelAcceleration(): MeasurementUnit {
    return units.PixelAcceleration;
  }
  static getAngularSpeed(): MeasurementUnit {
    return units.AngularSpeed;
  }
  static getNewton(): MeasurementUnit {
    return units.Newton;
  }

  static getDefaultMeasurementUnitsCount(): number {
    return defaultUnits.length;
  }
  static getDefaultMeasurementUnitAtIndex(index: number): MeasurementUnit {
    // Unlike for elements, an index out of range isn't an error here.
    return defaultUnits[index] ?? undefinedUnit;
  }
  static getDefaultMeasurementUnitByName(name: string): MeasurementUnit {
    // `PropertyDescriptor.load` relies on the fallback: a saved name that matches no unit leaves
    // the property without one.
    return defaultUnits.find((unit) => unit.name === name) ?? undefinedUnit;
  }
}

const pixel = new MeasurementBaseUnit('px');
const second = new MeasurementBaseUnit('s');
const degree = new MeasurementBaseUnit('°');
const meter = new MeasurementBaseUnit('m');
const kilogram = new MeasurementBaseUnit('kg');

/**
 * Must stay the single instance that stands for no unit, since `isUndefined` compares with it. It
 * isn't part of `units`, so it is neither counted nor offered by index.
 */
const undefinedUnit = new MeasurementUnit();

/** In the order in which editors offer them. */
const units = {
  Dimensionless: new MeasurementUnit('Dimensionless', 'Dimensionless', 'A plain number, without a unit.'),
  Pixel: new MeasurementUnit('Pixel', 'Distance', '', [{ base: pixel, power: 1 }], 'pixels'),
  DegreeAngle: new MeasurementUnit('DegreeAngle', 'Angle', '', [{ base: degree, power: 1 }], 'degrees'),
  Second: new MeasurementUnit('Second', 'Duration', '', [{ base: second, power: 1 }], 'seconds'),
  PixelSpeed: new MeasurementUnit(
    'PixelSpeed',
    'Speed',
    'How far an object moves in a second.',
    [
      { base: pixel, power: 1 },
      { base: second, power: -1 },
    ],
    'pixels per second',
  ),
  PixelAcceleration: new MeasurementUnit(
    'PixelAcceleration',
    'Acceleration',
    'How much speed an object gains in a second.',
    [
      { base: pixel, power: 1 },
      { base: second, power: -2 },
    ],
    'pixels per second, per second',
  ),
  AngularSpeed: new MeasurementUnit(
    'AngularSpeed',
    'Angular speed',
    'How far an object turns in a second.',
    [
      { base: degree, power: 1 },
      { base: second, power: -1 },
    ],
    'degrees per second',
  ),
  Newton: new MeasurementUnit(
    'Newton',
    'Force',
    'The force that gives a kilogram one more meter per second, each second.',
    [
      { base: meter, power: 1 },
      { base: kilogram, power: 1 },
      { base: second, power: -2 },
    ],
    'meters kilograms per second, per second',
  ),
};
/**
 * `Object.values` follows the order in which the keys are written, so index 0 is `Dimensionless`
 * and index 2 is `DegreeAngle`. Moving an entry changes its index; changing the name of a unit
 * breaks the link from properties saved with it.
 */
const defaultUnits: readonly MeasurementUnit[] = Object.values(units);
