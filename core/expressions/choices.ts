import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';

/** The names that a parameter of some type can choose from, where its scope alone determines them. */
export function choicesFor(
  type: string,
  { place }: ProjectScopedContainers,
): readonly { readonly name: string }[] | undefined {
  const { project, layout, object } = place;
  switch (type) {
    case 'layer':
      return (layout ?? object?.defaultVariant)?.layers.layers;
    case 'sceneName':
      return project.layouts;
    case 'externalLayoutName':
      return project.externalLayouts;
    default:
      return undefined;
  }
}
