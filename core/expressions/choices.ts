import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';

/** The things that a text of some type chooses among by their names, where the place alone decides that. */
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
