import type { Model3DObjectConfiguration, Project } from '@core/library';

const copied = ['rotationX', 'rotationY', 'rotationZ'];

/** Files have their front on different sides: a model that another object shows is turned in the same way. */
export function chooseModel(
  project: Project,
  configuration: Model3DObjectConfiguration,
  resourceName: string,
): void {
  const containers = [project.getObjects(), ...project.layouts.map((layout) => layout.getObjects())];
  const other = containers
    .flatMap(({ objects }) => [...objects])
    .map((object) => object.getConfiguration())
    .find(
      (each) =>
        each !== configuration && (each as typeof configuration).getModelResourceName?.() === resourceName,
    );
  configuration.updateProperty('modelResourceName', resourceName);
  const properties = resourceName ? other?.getProperties() : undefined;
  for (const name of properties ? copied : [])
    configuration.updateProperty(name, properties!.get(name).getValue());
}
