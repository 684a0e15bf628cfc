/**
 * Chooses the icon for a function or an object. Conditions and expressions go by their type alone;
 * for the other types, the names in this table have their own icons and the rest share the one for
 * actions.
 */
const lifecycleIcons = new Map([
  ['onSceneUnloading', 'destroy'],
  ['onDestroy', 'destroy'],
  ['onSceneResumed', 'activate'],
  ['onActivate', 'activate'],
  ['onScenePaused', 'deactivate'],
  ['onDeActivate', 'deactivate'],
  ['onScenePreEvents', 'step'],
  ['onScenePostEvents', 'step'],
  ['doStepPreEvents', 'step'],
  ['doStepPostEvents', 'step'],
  ['onSceneLoaded', 'create'],
  ['onFirstSceneLoaded', 'create'],
  ['onCreated', 'create'],
  ['onHotReloading', 'reload'],
]);

/**
 * The type is checked first, so a condition named `onCreated` still gets `condition`. A `null`
 * name finds nothing in the table and gives `action`.
 */
function getIconName(functionType: number, name: string | null): string {
  const { Condition, Expression, ExpressionAndCondition } = vn.EventsFunction;
  if (functionType === Condition) return 'condition';
  if (functionType === Expression || functionType === ExpressionAndCondition) return 'expression';
  return lifecycleIcons.get(name ?? '') ?? 'action';
}

export const getEventsFunctionIconSrc = (functionType: number, name: string | null): string =>
  `res/functions/${getIconName(functionType, name)}_black.svg`;

export const getObjectIconSrc = (isRenderedIn3D: boolean): string =>
  `res/functions/object${isRenderedIn3D ? '3d' : '2d'}_black.svg`;
