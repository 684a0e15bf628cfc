/*
 * Declares the Save State extension for the editor: its texts, its instructions and the behavior
 * that configures how an object is saved. One extension object is created first, then filled by
 * declareSections and declareBehavior, and returned. The properties of the behavior come from the
 * same table that its runtime class uses, so both sides agree on them.
 */
import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { instructions, loadIcon, saveIcon } from './editor/instructions';
import { saveConfigurationProperties } from './internal/properties';

/**
 * Given to the instructions as well as to the behavior, so that using either brings in both
 * scripts.
 */
const includeFiles = [
  'Extensions/SaveState/SaveStateTools',
  'Extensions/SaveState/SaveConfigurationRuntimeBehavior',
];

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'SaveState',
    fullName: 'Save State',
    description:
      'Allows to save and load the full state of a game, usually on the device storage. A Save State, by default, contains the full state of the game (objects, variables, sounds, music, effects etc.). Using the "Save Configuration" behavior, you can customize which objects should not be saved in a Save State. You can also use the "Change the save configuration of a variable" action to change the save configuration of a variable. Finally, both objects, variables and scene/game data can be given a profile name: in this case, when saving or loading with one or more profile names specified, only the object/variables/data belonging to one of the specified profiles will be saved or loaded.',
    shortDescription:
      'Save/load full game state (objects, variables, sounds, effects). Profile-based filtering.',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'Game mechanic',
    helpPath: '/all-features/save-state',
    groupIcon: saveIcon,
  });
  declareSections(extension, vn, translate, instructions, { includeFiles });
  // Together with the name of the extension, this name forms 'SaveState::SaveConfiguration', under
  // which the runtime registers the behavior. Changing one without the other would separate them.
  declareBehavior(extension, vn, translate, {
    name: 'SaveConfiguration',
    fullName: 'Save state configuration',
    description: 'Allow the customize how the object is persisted in a save state.',
    icon: loadIcon,
    includeFiles,
    properties: saveConfigurationProperties,
  });
  return extension;
};

/**
 * There are no checks to run, so the list of results is empty.
 */
export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
