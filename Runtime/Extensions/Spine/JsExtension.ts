import { makeExtension } from '@core/tables/extensionTable';
import { declareInstructions, type InstructionRow } from '@core/tables/instructionTable';
import { addCapabilities, addScripts } from '../editor/declareObject';
import type { JsExtension } from '../JsExtension';
import { icon, makeRenderer } from './editor/makeRenderer';

const common = { icon, group: 'Animations and images' };

const pointRow = (name: string, label: string, subject: string, ofWhat = ''): InstructionRow => ({
  ...common,
  kind: 'readOnlyValue',
  name: `PointAttachment${name}`,
  fullName: `Point attachment ${label}`,
  description: `${subject} of spine point attachment${ofWhat}`,
  sentence: `${subject} of spine _PARAM1_ point attachment for _PARAM2_ slot`,
  parameters: [
    { type: 'string', label: 'Attachment name' },
    { type: 'string', label: 'Slot name (use "" if names are the same)' },
  ],
  call: `getPointAttachment${name}`,
});
const axes = ['X', 'Y'];
const spaces = [
  ['World', 'world'],
  ['Local', 'local'],
];

const rows: InstructionRow[] = [
  {
    ...common,
    kind: 'value',
    name: 'Animation',
    fullName: 'Animation mixing duration',
    description: 'the duration of the smooth transition between 2 animations (in second)',
    sentence: 'the animation mixing duration',
    call: 'setAnimationMixingDuration',
    getter: 'getAnimationMixingDuration',
  },
  ...axes.map((axis) => pointRow(axis, `${axis} position`, `${axis.toLowerCase()} position`)),
  ...axes.flatMap((axis) =>
    spaces.map(([name, space]) =>
      pointRow(
        `Scale${axis}${name}`,
        `scale ${space} ${axis} position`,
        `${space} ${axis.toLowerCase()} position`,
        ' scale',
      ),
    ),
  ),
  ...spaces.map(([name, space]) => pointRow(`Rotation${name}`, `${space} rotation`, `${space} rotation`)),
  {
    ...common,
    kind: 'readOnlyValue',
    name: 'getSkin',
    fullName: 'Get skin name',
    description: 'the skin of the object',
    sentence: 'the skin',
    operand: { type: 'string', label: 'Skin name' },
    call: 'getSkin',
  },
  {
    ...common,
    kind: 'action',
    name: 'SetSkin',
    fullName: 'Set skin',
    description: 'Set the skin of a Spine object.',
    sentence: 'Set the skin of _PARAM0_ to _PARAM1_',
    parameters: [{ type: 'objectSkinName', label: 'Skin name' }],
    call: 'setSkin',
  },
];

/** Skeletons animated with Spine. Whoever publishes a game with one needs a Spine licence. */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'SpineObject',
    fullName: 'Spine (experimental)',
    description: 'Displays a Spine animation.',
    shortDescription: 'Spine skeletal animation object. Play animations, mix, set skins, track events.',
    dimension: '2D',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'Advanced',
    helpPath: '/objects/spine',
  });
  extension.addInstructionOrExpressionGroupMetadata(translate('Spine')).setIcon(icon);
  const object = extension
    .addObject(
      'SpineObject',
      translate('Spine (experimental)'),
      translate(
        'Display and smoothly animate a 2D object with skeletal animations made with Spine. Use files exported from Spine (json, atlas and image).',
      ),
      icon,
      new vn.SpineObjectConfiguration(),
    )
    .setCategory('Advanced')
    .setOpenFullEditorLabel(translate('Edit animations'));
  addCapabilities(object, 'Effect', 'Resizable', 'Scalable', 'Flippable', 'Opacity', 'Animatable');
  addScripts(
    object,
    'Spine',
    'spineruntimeobject',
    'spine-runtime/spine-runtime',
    'spineruntimeobject-renderer',
    'managers/spine-manager',
  );
  declareInstructions(object, vn, translate, {
    before: [{ type: 'object', label: 'Spine', extraInfo: 'SpineObject' }],
    rows,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('SpineObject::SpineObject', makeRenderer(service));
