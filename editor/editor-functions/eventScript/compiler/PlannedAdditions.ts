import type { BehaviorMetadata, ProjectScopedContainers, vnObject } from '@core/library';
import { createNewResource } from '@editor/resources/resourceKinds';
import type { FixUps, MissingResource, NamedType } from '@editor/services/generatedEvents';
import { findClosestName } from '@foundation/text/findClosestName';

export type VariableTypeName = 'number' | 'string' | 'boolean' | 'structure' | 'array';

/**
 * The variables and behaviors that will be added for a script. They are put into containers and copies of objects of
 * its own, so that the script can be validated as if they were there while the project stays untouched.
 */
export class PlannedAdditions {
  readonly fixUps: FixUps = {
    undeclaredVariables: [],
    // Any name can be an object's, "constructor" too.
    undeclaredObjectVariables: Object.create(null) as Record<string, NamedType[]>,
    missingObjectBehaviors: Object.create(null) as Record<string, NamedType[]>,
  };
  /** They come from the store. */
  readonly missingResources: MissingResource[] = [];
  /** One phrase for each addition. */
  readonly descriptions: string[] = [];
  /** The scope of the events, with the additions. */
  readonly containers: ProjectScopedContainers;
  private readonly objects = new vn.ObjectsContainer();
  private readonly variables = {
    global: new vn.VariablesContainer(vn.VariablesContainer.Global),
    scene: new vn.VariablesContainer(vn.VariablesContainer.Scene),
  };

  private readonly resources = new vn.ResourcesContainer(vn.ResourcesContainer.Unknown);

  constructor(
    private readonly actual: ProjectScopedContainers,
    /** The kinds of resources that the store has for this user. */
    private readonly installableKinds: ReadonlySet<string>,
  ) {
    this.containers = new vn.ProjectScopedContainers(
      actual.place,
      new vn.ObjectsContainersList([...actual.objects.containers, this.objects]),
      new vn.VariablesContainersList([...Object.values(this.variables), ...actual.variables.containers]),
      new vn.ResourcesContainersList([...actual.resources.containers, this.resources]),
    );
  }

  addResource(name: string, kind: string): void {
    if (!this.installableKinds.has(kind)) return;
    const known = this.containers.resources.containers.flatMap(({ resources }) =>
      resources.map((resource) => resource.getName()),
    );
    // A name that is close to a known one is reported, with that.
    if (known.includes(name) || findClosestName(name, known)) return;
    const resource = createNewResource(kind);
    if (!resource) return;
    resource.setName(name);
    this.resources.addResource(resource);
    resource.delete();
    this.missingResources.push({ resourceName: name, resourceKind: kind });
  }

  declareVariable(
    name: string,
    type: VariableTypeName,
    requiredScope: 'global' | 'scene',
    remark: string,
  ): void {
    this.variables[requiredScope].insertNew(name, 0).castTo(type);
    this.fixUps.undeclaredVariables.push({ name, type, requiredScope });
    const other = this.actual.place.project.layouts.find((scene) => scene.getVariables().has(name));
    const caution =
      other && requiredScope === 'scene'
        ? `; not shared with the ${name} of scene "${other.getName()}": to share it, delete both and declare a global variable`
        : '';
    this.descriptions.push(`${requiredScope} variable ${name} (${type}${remark}${caution})`);
  }

  /** False for the parameters of a function, which only stand for objects. */
  canChangeObject(name: string): boolean {
    const { objects } = this.actual;
    const container = objects.findDeclaring(name);
    return (
      !!container &&
      container.sourceType !== vn.ObjectsContainer.Function &&
      objects.findObjects(name).length > 0
    );
  }

  declareObjectVariable(objectName: string, name: string, type: VariableTypeName, remark: string): void {
    for (const { variables } of this.getCopies(objectName))
      if (!variables.has(name)) variables.insertNew(name, 0).castTo(type);
    const { undeclaredObjectVariables: lists } = this.fixUps;
    lists[objectName] = [...(lists[objectName] ?? []), { name, type }];
    this.descriptions.push(`variable ${name} of ${objectName} (${type}${remark})`);
  }

  addBehavior(objectName: string, name: string, { name: type }: BehaviorMetadata): void {
    for (const object of this.getCopies(objectName))
      if (!object.hasBehaviorNamed(name))
        vn.WholeProjectRefactorer.addBehaviorAndRequiredBehaviors(
          this.actual.place.project,
          object,
          type,
          name,
        );
    const { missingObjectBehaviors: lists } = this.fixUps;
    lists[objectName] = [...(lists[objectName] ?? []), { name, type }];
    this.descriptions.push(`behavior ${name} (${type}) of ${objectName}`);
  }

  delete(): void {
    for (const container of [this.objects, this.resources, ...Object.values(this.variables)])
      container.delete();
  }

  private getCopies(objectOrGroupName: string): vnObject[] {
    const { project } = this.actual.place;
    return this.actual.objects.findObjects(objectOrGroupName).map((object) => {
      const known = this.objects.findObject(object.name);
      if (known) return known;
      const copy = this.objects.insertNewObject(project, object.type, object.name, 0);
      copy.load(object.save(), project);
      return copy;
    });
  }
}
