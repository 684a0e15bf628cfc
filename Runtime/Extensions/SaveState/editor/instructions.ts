import { sceneName, text, variable, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';

export const saveIcon = 'res/actions/saveDown.svg';
export const loadIcon = 'res/actions/saveUp.svg';

export const instructions: Section[] = [
  {
    group: 'Save',
    icon: saveIcon,
    actions: {
      CreateGameSaveStateInVariable: {
        name: 'Save game to a variable',
        help: 'Create a Save State and save it to a variable. This is for advanced usage, prefer to use "Save game to device storage" in most cases.',
        sentence: 'Save game in variable {variableToStore} (profile(s): {profileToSave})',
        parameters: {
          variableToStore: variable('Variable to store the save to'),
          profileToSave: {
            ...text('Profile(s) to save', '"default"'),
            longDescription:
              'Comma-separated list of profile names that must be saved. Only objects tagged with at least one of these profiles will be saved. If no profile names are specified, all objects will be saved (unless they have a "Save Configuration" behavior set to "Do not save").',
          },
        },
        waits: 'optionally',
        call: 'vnrt.saveState.createGameSaveStateInVariable',
      },
      CreateGameSaveStateInStorage: {
        name: 'Save game to device storage',
        help: 'Create a Save State and save it to device storage.',
        sentence: 'Save game to device storage named {storageKeyToSave} (profile(s): {profileToSave})',
        parameters: {
          storageKeyToSave: text('Storage key to save to'),
          profileToSave: {
            ...text('Profile(s) to save', '"default"'),
            longDescription:
              'Comma-separated list of profile names that must be saved. Only objects tagged with at least one of these profiles will be saved. If no profile names are specified, all objects will be saved (unless they have a "Save Configuration" behavior set to "Do not save").',
          },
        },
        waits: 'optionally',
        call: 'vnrt.saveState.createGameSaveStateInStorage',
      },
    },
  },
  {
    group: 'Load',
    icon: loadIcon,
    actions: {
      RestoreGameSaveStateFromVariable: {
        name: 'Load game from variable',
        help: 'Restore the game from a Save State stored in the specified variable. This is for advanced usage, prefer to use "Load game from device storage" in most cases. Actions that wait for the load are lost when it opens other scenes or restarts them: use the condition "Load just succeeded" there.',
        sentence:
          'Load game from variable {variableToLoad} (profile(s): {profileToLoad}, stop and restart all the scenes currently played: {stopAndRestartAll})',
        parameters: {
          variableToLoad: variable('Variable to load the game from'),
          profileToLoad: {
            ...text('Profile(s) to load', '"default"'),
            longDescription:
              'Comma-separated list of profile names that must be loaded. Only objects tagged with at least one of these profiles will be loaded - others will be left alone. If no profile names are specified, all objects will be loaded (unless they have a "Save Configuration" behavior set to "Do not save").',
          },
          stopAndRestartAll: yesNo('Stop and restart all the scenes currently played?', 'no'),
        },
        waits: 'optionally',
        call: 'vnrt.saveState.restoreGameSaveStateFromVariable',
      },
      RestoreGameSaveStateFromStorage: {
        name: 'Load game from device storage',
        help: 'Restore the game from a Save State stored on the device. Actions that wait for the load are lost when it opens other scenes or restarts them: use the condition "Load just succeeded" there.',
        sentence:
          'Load game from device storage named {storageNameToLoad} (profile(s): {profileToLoad}, stop and restart all the scenes currently played: {stopAndRestartAll})',
        parameters: {
          storageNameToLoad: text('Storage name to load the game from'),
          profileToLoad: {
            ...text('Profile(s) to load', '"default"'),
            longDescription:
              'Comma-separated list of profile names that must be loaded. Only objects tagged with at least one of these profiles will be loaded - others will be left alone. If no profile names are specified, all objects will be loaded.',
          },
          stopAndRestartAll: yesNo('Stop and restart all the scenes currently played?', 'no'),
        },
        waits: 'optionally',
        call: 'vnrt.saveState.restoreGameSaveStateFromStorage',
      },
    },
  },
  {
    group: 'Manage saves',
    icon: saveIcon,
    conditions: {
      DeleteJustSucceeded: {
        name: 'Delete just succeeded',
        help: 'The last delete attempt just succeeded.',
        sentence: 'Delete just succeeded',
        call: 'vnrt.saveState.hasDeleteJustSucceeded',
      },
      DeleteJustFailed: {
        name: 'Delete just failed',
        help: 'The last delete attempt just failed.',
        sentence: 'Delete just failed',
        call: 'vnrt.saveState.hasDeleteJustFailed',
      },
      DuplicateJustSucceeded: {
        name: 'Duplicate just succeeded',
        help: 'The last duplicate attempt just succeeded.',
        sentence: 'Duplicate just succeeded',
        call: 'vnrt.saveState.hasDuplicateJustSucceeded',
      },
      DuplicateJustFailed: {
        name: 'Duplicate just failed',
        help: 'The last duplicate attempt just failed.',
        sentence: 'Duplicate just failed',
        call: 'vnrt.saveState.hasDuplicateJustFailed',
      },
      CheckJustCompleted: {
        name: 'Save existence check completed',
        help: 'The last "Check if a save exists" action just completed (its result is now available).',
        sentence: 'Save existence check completed',
        call: 'vnrt.saveState.hasCheckJustCompleted',
      },
      CheckedSaveExists: {
        name: 'Checked save exists',
        help: 'The save checked by the last completed "Check if a save exists" action does exist.',
        sentence: 'Checked save exists',
        call: 'vnrt.saveState.doesCheckedSaveExist',
      },
      ListJustCompleted: {
        name: 'Saves listing completed',
        help: 'The last "List existing saves" action just completed (the variable now contains the list).',
        sentence: 'Saves listing completed',
        call: 'vnrt.saveState.hasListJustCompleted',
      },
    },
    actions: {
      DeleteSaveFromStorage: {
        name: 'Delete a save from device storage',
        help: 'Delete a save stored on the device storage.',
        sentence: 'Delete save from device storage named {storageName}',
        parameters: { storageName: text('Storage name of the save to delete') },
        waits: 'optionally',
        call: 'vnrt.saveState.deleteSaveFromStorage',
      },
      DuplicateSaveInStorage: {
        name: 'Duplicate a save in device storage',
        help: 'Duplicate a save stored on the device storage to another name.',
        sentence: 'Duplicate save {storageName} to {storageName2} in device storage',
        parameters: {
          storageName: text('Storage name of the save to duplicate'),
          storageName2: text('Storage name of the new save'),
        },
        waits: 'optionally',
        call: 'vnrt.saveState.duplicateSaveInStorage',
      },
      CheckSaveExistsInStorage: {
        name: 'Check if a save exists in device storage',
        help: 'Check if a save with the given name exists in the device storage, and store the result (true/false) in a variable. The check is asynchronous: use the condition "Save existence check completed" to know when the result is available.',
        sentence: 'Check if save {storageName} exists in device storage (result in {variableWhereToStore})',
        parameters: {
          storageName: text('Storage name of the save to check'),
          variableWhereToStore: variable('Variable where to store the result (true/false)'),
        },
        waits: 'optionally',
        call: 'vnrt.saveState.checkSaveExistsInStorage',
      },
      ListSavesInVariable: {
        name: 'List existing saves',
        help: 'List the saves stored on the device storage and store them in a variable. The check is asynchronous: use the condition "Saves listing completed" to know when the result is available.',
        sentence: 'List existing saves in variable {variableWhereToStore}',
        parameters: {
          variableWhereToStore: {
            ...variable('Variable where to store the list of saves'),
            longDescription:
              'The variable will contain an array of structures, one per save, sorted from the most recently updated to the oldest. Each structure has the children: "name" (the save name), "savedAt" and "updatedAt" (timestamps in milliseconds since 1970, or 0 if unknown for older saves).',
          },
        },
        waits: 'optionally',
        call: 'vnrt.saveState.listSavesInVariable',
      },
    },
    texts: {
      LastCheckedSaveName: {
        name: 'Last checked save name',
        help: 'The name of the save used in the last "Check if a save exists" action.',
        call: 'vnrt.saveState.getLastCheckedSaveName',
      },
    },
  },
  {
    icon: saveIcon,
    values: {
      TimeSinceLastSave: {
        name: 'Time since last save',
        subject:
          'Time since the last save, in seconds. Returns -1 if no save happened, and a positive number otherwise.',
        sentence: 'Time since the last save',
        get: 'vnrt.saveState.getSecondsSinceLastSave',
      },
      TimeSinceLastLoad: {
        name: 'Time since last load',
        subject:
          'Time since the last load, in seconds. Returns -1 if no load happened, and a positive number otherwise.',
        sentence: 'Time since the last load',
        get: 'vnrt.saveState.getSecondsSinceLastLoad',
      },
    },
  },
  {
    group: 'Save',
    icon: saveIcon,
    conditions: {
      SaveJustSucceeded: {
        name: 'Save just succeeded',
        help: 'The last save attempt just succeeded.',
        sentence: 'Save just succeeded',
        call: 'vnrt.saveState.hasSaveJustSucceeded',
      },
      SaveJustFailed: {
        name: 'Save just failed',
        help: 'The last save attempt just failed.',
        sentence: 'Save just failed',
        call: 'vnrt.saveState.hasSaveJustFailed',
      },
    },
  },
  {
    group: 'Load',
    icon: loadIcon,
    conditions: {
      LoadJustSucceeded: {
        name: 'Load just succeeded',
        help: 'The last load attempt just succeeded.',
        sentence: 'Load just succeeded',
        call: 'vnrt.saveState.hasLoadJustSucceeded',
      },
      LoadJustFailed: {
        name: 'Load just failed',
        help: 'The last load attempt just failed.',
        sentence: 'Load just failed',
        call: 'vnrt.saveState.hasLoadJustFailed',
      },
    },
  },
  {
    group: 'Advanced configuration',
    icon: saveIcon,
    actions: {
      SetVariableSaveConfiguration: {
        name: 'Change the save configuration of a variable',
        help: 'Set if a scene or global variable should be saved in the default save state. Also allow to specify one or more profiles in which the variable should be saved.',
        sentence:
          'Change save configuration of {variableForWhichConfiguration}: save it in the default save states: {persistInDefaultSave} and in profiles: {profilesInWhich}',
        parameters: {
          variableForWhichConfiguration: variable('Variable for which configuration should be changed'),
          persistInDefaultSave: { ...yesNo('Persist in default save states', 'yes'), isOptional: false },
          profilesInWhich: {
            ...text('Profiles in which the variable should be saved', '""'),
            longDescription:
              'Comma-separated list of profile names in which the variable will be saved. When a save state is created with one or more profile names specified, the variable will be saved only if it matches one of these profiles.',
          },
        },
        call: 'vnrt.saveState.setVariableSaveConfiguration',
      },
      SetGameDataSaveConfiguration: {
        name: 'Change the save configuration of the global game data',
        help: 'Set if the global game data (audio & global variables) should be saved in the default save state. Also allow to specify one or more profiles in which the global game data should be saved.',
        sentence:
          'Change save configuration of global game data: save them in the default save states: {persistInDefaultSave} and in profiles: {profilesInWhich}',
        parameters: {
          persistInDefaultSave: { ...yesNo('Persist in default save states', 'yes'), isOptional: false },
          profilesInWhich: {
            ...text('Profiles in which the global game data should be saved', '""'),
            longDescription:
              'Comma-separated list of profile names in which the global game data will be saved. When a save state is created with one or more profile names specified, the global game data will be saved only if it matches one of these profiles.',
          },
        },
        call: 'vnrt.saveState.setGameDataSaveConfiguration',
      },
      SetSceneDataSaveConfiguration: {
        name: 'Change the save configuration of a scene data',
        help: 'Set if the data of the specified scene (scene variables, timers, trigger once, wait actions, layers, etc.) should be saved in the default save state. Also allow to specify one or more profiles in which the scene data should be saved. Note: objects are always saved separately from the scene data (use the "Save Configuration" behavior to customize the configuration of objects).',
        sentence:
          'Change save configuration of scene {sceneNameForWhich}: save it in the default save states: {persistInDefaultSave} and in profiles: {profilesInWhich}',
        parameters: {
          sceneNameForWhich: sceneName('Scene name for which configuration should be changed'),
          persistInDefaultSave: { ...yesNo('Persist in default save states', 'yes'), isOptional: false },
          profilesInWhich: {
            ...text('Profiles in which the scene data should be saved', '""'),
            longDescription:
              'Comma-separated list of profile names in which the scene data will be saved. When a save state is created with one or more profile names specified, the scene data will be saved only if it matches one of these profiles.',
          },
        },
        call: 'vnrt.saveState.setSceneDataSaveConfiguration',
      },
    },
  },
];
