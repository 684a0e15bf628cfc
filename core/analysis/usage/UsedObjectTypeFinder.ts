import type { Project } from '../../project/Project';
import { objectsOf } from '../objectsOf';

export class UsedObjectTypeFinder {
  /** Whether there is an object of that type anywhere in the project. */
  static scanProject(project: Project, type: string): boolean {
    for (const object of objectsOf(project)) if (object.type === type) return true;
    return false;
  }
}
