/*
 * Gives a project or an extension its ordered list of tests, which are also arranged in folders.
 * Nearly all the work is passed on to one ItemsInFolders, which holds both the list and the folder
 * tree, so changes should go through it and not straight into `tests`.
 */
import type { JsonRecord } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import { ItemsInFolders } from '../folders/ItemsInFolders';
import { TestFolderOrTest } from '../folders/TestFolderOrTest';
import { Test } from './Test';

/** The gameplay tests of a project or an extension. */
export class TestsContainer extends SerializableObject {
  private readonly all = new ItemsInFolders('test', () => new Test(), new TestFolderOrTest());
  /**
   * Must stay below `all`, as fields are initialized in order. The reference is taken once, so it
   * relies on the list being changed in place.
   */
  readonly tests = this.all.items;

  getRootFolder(): TestFolderOrTest {
    return this.all.rootFolder;
  }
  getTestsCount(): number {
    return this.tests.length;
  }
  getTestAt(index: number): Test {
    return this.all.getAt(index);
  }
  hasTestNamed(name: string): boolean {
    return this.all.has(name);
  }
  getTest(name: string): Test {
    return this.all.get(name);
  }
  getTestPosition(test: Test): number {
    // Compares by identity: another Test with the same name gives -1.
    return this.tests.indexOf(test);
  }
  insertNewTest(name: string, position: number): Test {
    return this.all.insertNew(name, position);
  }
  moveTest(from: number, to: number): void {
    this.all.move(from, to);
  }
  removeTest(name: string): void {
    this.all.remove(name);
  }

  /** These members are stored in the owner's record. */
  save(): JsonRecord {
    // load has to use this same key.
    return this.all.saveAs('tests');
  }
  load(data: JsonRecord): void {
    this.all.loadFrom(data, 'tests');
  }

  protected override destroyChildren(): void {
    this.all.destroy();
  }
}
