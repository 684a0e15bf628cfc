import {
  changeable,
  childName,
  number,
  type Parameter,
  readable,
  text,
  variable,
  yesNo,
} from '../tables/parameters';
import type { Action, Condition, Section } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';

interface Variables {
  /** What the names of the instructions contain. */
  readonly kind: 'Variable' | 'ObjectVariable';
  /** How a sentence goes on after the variable. */
  readonly owner: string;
  /** The variable to read, the one to change, and the one whose children change. */
  readonly read: Parameter;
  readonly changed: Parameter;
  readonly collection: Parameter;
}

function variableSections({ kind, owner, read, changed, collection }: Variables): Section[] {
  const icon = 'res/actions/variable_black.svg';
  // A search lists both kinds side by side.
  const [compareName, changeName] = owner
    ? ['Object variable value', 'Change object variable value']
    : ['Variable value', 'Change variable value'];
  const comparison = (type: 'number' | 'string', call: string): Condition => ({
    name: compareName,
    help: 'Compare the value of a variable.',
    sentence: 'the variable {variable}',
    parameters: { variable: read },
    compares: { type },
    call,
  });
  const change = (type: 'number' | 'string', call: string, get: string): Action => ({
    name: changeName,
    help: 'Change the value of a variable.',
    sentence: 'the variable {variable}',
    parameters: { variable: changed },
    changes: { type },
    call,
    get,
  });
  const addition = (value: Parameter, call: string): Action => ({
    name: 'Add a value to an array',
    help: 'Add a value at the end of an array variable.',
    sentence: `Add {value} to the array {variable}${owner}`,
    parameters: { variable: collection, value },
    call,
  });

  return [
    {
      group: 'Variables',
      icon,
      tools: 'variables',
      context: 'none',
      conditions: {
        [`Number${kind}`]: comparison('number', 'getNumber'),
        [`String${kind}`]: comparison('string', 'getString'),
        [`Boolean${kind}`]: {
          name: compareName,
          help: 'Check if a variable is true or false.',
          sentence: `The variable {variable}${owner} is {value}`,
          parameters: { variable: read, value: { type: 'trueorfalse', label: 'Value' } },
          call: 'isBoolean',
        },
      },
      actions: {
        [`SetNumber${kind}`]: change('number', 'setNumber', 'getNumber'),
        [`SetString${kind}`]: change('string', 'setString', 'getString'),
        [`SetBoolean${kind}`]: {
          name: changeName,
          help: 'Set a variable to true or false, or toggle it.',
          sentence: `Change the variable {variable}${owner}: {value}`,
          parameters: {
            variable: changed,
            value: { type: 'operator', label: 'Value', extraInfo: 'boolean' },
          },
          call: 'setBoolean',
          get: 'getBoolean',
        },
      },
    },
    {
      group: 'Arrays and structures',
      icon,
      tools: 'variables',
      context: 'none',
      conditions: {
        [`${kind}HasChild`]: {
          name: 'Has a child',
          help: 'Check if a structure has a child with a certain name.',
          sentence: `The structure {variable}${owner} has a child named {child}`,
          parameters: { variable: read, child: childName('Name of the child') },
          call: 'hasChild',
        },
      },
      actions: {
        [`AddNumberTo${kind}`]: addition(number('Number to add'), 'addNumber'),
        [`AddStringTo${kind}`]: addition(text('Text to add'), 'addString'),
        [`AddBooleanTo${kind}`]: addition(yesNo('Boolean to add'), 'addBoolean'),
        [`AddCopyTo${kind}`]: {
          name: 'Add a variable to an array',
          help: 'Add a copy of a variable, with all its children, at the end of an array variable.',
          sentence: `Add a copy of {value} to the array {variable}${owner}`,
          parameters: { variable: collection, value: variable('Variable to copy') },
          call: 'addCopy',
          isAdvanced: true,
        },
        [`RemoveIndexFrom${kind}`]: {
          name: 'Remove a value from an array',
          help: 'Remove the value at a position of an array. The first value is at 0.',
          sentence: `Remove the value at {index} from the array {variable}${owner}`,
          parameters: { variable: collection, index: number('Position in the array') },
          call: 'removeIndex',
        },
        [`RemoveChildFrom${kind}`]: {
          name: 'Remove a child',
          help: 'Remove a child from a structure.',
          sentence: `Remove the child {child} from the structure {variable}${owner}`,
          parameters: { variable: collection, child: childName('Name of the child') },
          call: 'removeChild',
        },
        [`Clear${kind}`]: {
          name: 'Remove all children',
          help: 'Remove everything from an array or a structure.',
          sentence: `Remove all children from {variable}${owner}`,
          parameters: { variable: collection },
          call: 'clearChildren',
        },
        [`JSONTo${kind}`]: {
          name: 'Read JSON into a variable',
          help: 'Turn a JSON text into the value of a variable. A text that is not JSON changes nothing.',
          sentence: `Read the JSON {json} into {variable}${owner}`,
          parameters: { variable: collection, json: text('JSON text') },
          call: 'readJson',
          isAdvanced: true,
        },
      },
      numbers: {
        [`${kind}ChildCount`]: {
          name: 'Number of children',
          help: 'Return how many children an array or a structure has.',
          parameters: { variable: read },
          call: 'countChildren',
        },
      },
      texts: {
        [`${kind}ToJSON`]: {
          name: 'Variable as JSON',
          help: 'Return a variable, with all its children, as a JSON text.',
          parameters: { variable: read },
          call: 'toJson',
          isAdvanced: true,
        },
      },
    },
  ];
}

const objectVariable = { type: 'objectvar', label: 'Variable' };

export const objectVariableSections = variableSections({
  kind: 'ObjectVariable',
  owner: ' of {object}',
  read: objectVariable,
  changed: objectVariable,
  collection: objectVariable,
});

/** Kept for events that name a variable of a specific scope: the newer instructions resolve any scope. */
const olderVariables: Section = {
  group: 'Variables',
  icon: 'res/actions/variable_black.svg',
  tools: 'variables',
  context: 'none',
  actions: {
    ModVarScene: olderChange('scenevar'),
    ModVarGlobal: olderChange('globalvar'),
    ToggleSceneVariableAsBoolean: olderToggle('scenevar'),
    ToggleGlobalVariableAsBoolean: olderToggle('globalvar'),
  },
};

function olderChange(type: string): Action {
  return {
    name: 'Change variable value',
    help: 'Change the number in a variable.',
    sentence: 'the variable {variable}',
    parameters: { variable: { type, label: 'Variable' } },
    changes: { type: 'number' },
    call: 'setNumber',
    get: 'getNumber',
    isHidden: true,
  };
}

function olderToggle(type: string): Action {
  return {
    name: 'Toggle a variable',
    help: 'Make a variable false when it is true, and true when it is false.',
    sentence: 'Toggle the variable {variable}',
    parameters: { variable: { type, label: 'Variable' } },
    call: 'toggle',
    isHidden: true,
  };
}

export const olderObjectVariables: Section = {
  ...olderVariables,
  actions: {
    ToggleObjectVariableAsBoolean: {
      ...olderToggle('objectvar'),
      sentence: 'Toggle the variable {variable} of {object}',
    },
  },
};

export const variables: ExtensionDeclaration = {
  name: 'BuiltinVariables',
  fullName: 'Variables',
  help: 'Keep numbers, texts, booleans, arrays and structures, for the scene or for the whole game.',
  category: 'General',
  icon: 'res/actions/variable_black.svg',
  helpPath: '/all-features/variables',
  sections: [
    ...variableSections({
      kind: 'Variable',
      owner: '',
      read: readable('Variable'),
      changed: changeable('Variable'),
      collection: variable('Variable'),
    }),
    olderVariables,
  ],
};
