/* The operations exposed as `WholeProjectRefactorer`, grouped by topic. */

export { hasFormerContent } from '../serialization/formerContent';
export {
  moveEventsBasedBehavior,
  moveEventsBasedObject,
  renameEventsBasedBehavior,
  renameEventsBasedObject,
  renameEventsFunctionsExtension,
  updateBehaviorNameInEventsBasedBehavior,
  updateExtensionNameInEventsBasedBehavior,
  updateExtensionNameInEventsBasedObject,
  updateExtensionNameInExtension,
  updateObjectNameInEventsBasedObject,
} from './extensions';
export {
  moveEventsFunction,
  renameBehaviorEventsFunction,
  renameEventsFunction,
  renameObjectEventsFunction,
} from './functions';
export {
  getLayoutAndExternalLayoutLayerInstancesCount,
  mergeLayersInEventsBasedObject,
  mergeLayersInScene,
  removeLayerInEventsBasedObject,
  removeLayerInScene,
  renameLayerEffectInEventsBasedObject,
  renameLayerEffectInScene,
  renameLayerInEventsBasedObject,
  renameLayerInScene,
} from './layers';
export { behaviorsAddedToGlobalObject, behaviorsAddedToObjectInScene } from './objectBehaviors';
export {
  renameObjectAnimationInEventsBasedObject,
  renameObjectAnimationInScene,
  renameObjectEffectInEventsBasedObject,
  renameObjectEffectInScene,
  renameObjectPointInEventsBasedObject,
  renameObjectPointInScene,
} from './objectParts';
export {
  globalObjectOrGroupRenamed,
  globalObjectRemoved,
  objectOrGroupRenamedInEventsBasedObject,
  objectOrGroupRenamedInEventsFunction,
  objectOrGroupRenamedInScene,
  objectRemovedInEventsBasedObject,
  objectRemovedInScene,
} from './objects';
export {
  changeParameterType,
  countEventsFunctionParameterValues,
  ensureBehaviorEventsFunctionsProperParameters,
  ensureObjectEventsFunctionsProperParameters,
  fillEventsFunctionBehavior,
  insertEventsFunctionParameter,
  moveBehaviorEventsFunctionParameter,
  moveEventsFunctionParameter,
  moveObjectEventsFunctionParameter,
  removeEventsFunctionParameter,
  renameParameter,
  restoreEventsFunctionParameterValues,
} from './parameters';
export {
  findAllLeaderboardIds,
  renameExternalEvents,
  renameExternalLayout,
  renameLayout,
  renameLeaderboards,
  renameNamedEasing,
  renameNamedEasingInEventsFunctionsExtension,
} from './projectItems';
export {
  changeEventsBasedBehaviorPropertyType,
  changeEventsBasedObjectPropertyType,
  isPropertyNameTaken,
  renameEventsBasedBehaviorProperty,
  renameEventsBasedBehaviorSharedProperty,
  renameEventsBasedObjectProperty,
} from './properties';
export {
  addBehaviorAndRequiredBehaviors,
  addRequiredBehaviorsFor,
  findDependentBehaviorNames,
  findInvalidRequiredBehaviorProperties,
  fixInvalidRequiredBehaviorProperties,
  getAllObjectTypesUsingEventsBasedBehavior,
  getBehaviorsWithType,
  updateBehaviorsSharedData,
} from './requiredBehaviors';
export {
  applyRefactoringForGroupVariablesContainer,
  applyRefactoringForObjectVariablesContainer,
  applyRefactoringForVariablesContainer,
  computeChangesetForVariablesContainer,
} from './variables/applyChangeset';
export {
  isLocalVariableWhereUsed,
  isVariableNameTaken,
  isVariableWhereObjectIsKnown,
} from './variables/takenNames';
export { removeEventsBasedObjectVariant } from './variants';
