/*
 * Declares the Spine object to the editor, with its expressions, conditions and actions, and links
 * it to its renderer in the scene editor. The sections are built once when the module loads, those
 * for point attachments from short lists of axes and spaces. createExtension makes the extension,
 * adds the object with its configuration, then its capabilities and scripts, and finally declares
 * the sections on it. registerInstanceRenderers is a separate step that finds the object by its
 * full type name.
 */
import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import { text } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { addCapabilities, addScripts } from '../editor/declareObject';
import type { JsExtension } from '../JsExtension';
import { icon, makeRenderer } from './editor/makeRenderer';

const common = { icon, group: 'Animations and images' };

/**
 * Builds the section for one number read from a point attachment. The name ends up in both the key
 * and the getter: "ScaleXWorld" gives PointAttachmentScaleXWorld and
 * getPointAttachmentScaleXWorld, so it must match a method of the runtime object. There is no
 * setter, so these values can only be read.
 */
const makePointSection = (name: string, label: string, subject: string, ofWhat = ''): Section => ({
  ...common,
  values: {
    [`PointAttachment${name}`]: {
      name: `Point attachment ${label}`,
      subject: `${subject} of spine point attachment${ofWhat}`,
      sentence: `${subject} of spine {attachmentName} point attachment for {slotName} slot`,
      parameters: {
        attachmentName: text('Attachment name'),
        slotName: text('Slot name (use "" if names are the same)'),
      },
      get: `getPointAttachment${name}`,
    },
  },
});
const axes = ['X', 'Y'];
/**
 * The first word of each pair goes into identifiers, the second into the texts that people read.
 */
const spaces = [
  ['World', 'world'],
  ['Local', 'local'],
];

/**
 * The lists expand to eight point sections: two positions, four scales (X and Y, each in world and
 * local space) and two rotations. A new entry in axes or spaces therefore asks for new getters in
 * the runtime object too.
 */
const sections: Section[] = [
  {
    ...common,
    values: {
      Animation: {
        name: 'Animation mixing duration',
        subject: 'the duration of the smooth transition between 2 animations (in second)',
        sentence: 'the animation mixing duration',
        get: 'getAnimationMixingDuration',
        set: 'setAnimationMixingDuration',
      },
    },
  },
  ...axes.map((axis) => makePointSection(axis, `${axis} position`, `${axis.toLowerCase()} position`)),
  ...axes.flatMap((axis) =>
    spaces.map(([name, space]) =>
      makePointSection(
        `Scale${axis}${name}`,
        `scale ${space} ${axis} position`,
        `${space} ${axis.toLowerCase()} position`,
        ' scale',
      ),
    ),
  ),
  ...spaces.map(([name, space]) =>
    makePointSection(`Rotation${name}`, `${space} rotation`, `${space} rotation`),
  ),
  {
    ...common,
    values: {
      getSkin: {
        name: 'Get skin name',
        subject: 'the skin of the object',
        sentence: 'the skin',
        type: 'string',
        value: { type: 'string', label: 'Skin name' },
        get: 'getSkin',
      },
    },
  },
  {
    ...common,
    isUnscoped: true,
    actions: {
      SetSkin: {
        name: 'Set skin',
        help: 'Set the skin of a Spine object.',
        sentence: 'Set the skin of {object} to {skinName}',
        parameters: { skinName: { type: 'objectSkinName', label: 'Skin name' } },
        call: 'setSkin',
      },
    },
  },
];

/** Skeletons animated with Spine. Whoever publishes a game with one needs a Spine licence. */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  // This name is the first half of the type "SpineObject::SpineObject", under which the renderer
  // is registered below; the object's own name is the second half.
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
  // The scripts are named from the Spine folder, without an ending. The last one registers the
  // loader for "spine" resources, without which no skeleton file would be kept for the object.
  addScripts(
    object,
    'Spine',
    'spineruntimeobject',
    'spine-runtime/spine-runtime',
    'spineruntimeobject-renderer',
    'managers/spine-manager',
  );
  // The lead parameter stands for the object itself, and the sentence of SetSkin refers to it as
  // {object}.
  declareSections(object, vn, translate, sections, {
    lead: { object: { type: 'object', label: 'Spine', extraInfo: 'SpineObject' } },
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

/**
 * The type has to be spelled exactly as the extension and object names above, joined by "::", or
 * the renderer would belong to no declared object.
 */
export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('SpineObject::SpineObject', makeRenderer(service));
