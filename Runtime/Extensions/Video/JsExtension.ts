/*
 * Declares the video object to the editor: its properties, its instructions and how its instances
 * are drawn there. `createExtension` builds the extension, adds the object to it, then puts
 * capabilities, scripts and the two instruction tables on that object before it returns the
 * extension. The other exports register an editor and a renderer under `Video::VideoObject`, which
 * joins the extension name and the object name, so these strings have to change together.
 */
import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { addCapabilities, addScripts, registerDefaultEditor } from '../editor/declareObject';
import type { JsExtension } from '../JsExtension';
import { expressions, instructions, smallIcon } from './editor/instructions';
import { makeRenderer } from './editor/makeRenderer';
import { initialContent } from './internal/content';

/**
 * The first three rows use `field` to reach a content key spelled differently from the property,
 * such as `Looped` for `loop`. `videoResource` is already spelled like its key in
 * `initialContent`.
 */
const properties: ObjectPropertyRow[] = [
  { name: 'Opacity', field: 'opacity', type: 'number' },
  { name: 'Looped', field: 'loop', type: 'boolean', label: 'Loop the video', group: 'Playback settings' },
  {
    name: 'Volume',
    field: 'volume',
    type: 'number',
    fallback: 100,
    label: 'Video volume (0-100)',
    group: 'Playback settings',
  },
  { name: 'videoResource', type: 'resource', extraInfo: 'video', label: 'Video resource' },
];

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Video',
    fullName: 'Video',
    description:
      'Provides an object to display a video on the scene. The recommended file format is MPEG4, with H264 video codec and AAC audio codec, to maximize the support of the video on different platform and browsers.',
    shortDescription:
      'Video object: play/pause/loop MPEG4 videos on screen. Volume, playback speed, opacity control.',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'User interface',
    helpPath: '/objects/video',
    groupIcon: smallIcon,
  });
  const object = extension
    .addObject(
      'VideoObject',
      translate('Video'),
      translate('Displays a video.'),
      'JsPlatform/Extensions/videoicon32.png',
      makeObjectImplementation(vn, translate, { content: initialContent, rows: properties }),
    )
    .setCategory('User interface');
  addCapabilities(object, 'Effect', 'Opacity');
  addScripts(object, 'Video', 'videoruntimeobject', 'videoruntimeobject-renderer');
  // Both tables below take this as their leading parameter and differ just in the label: "Video
  // object" for actions and conditions, "Object" for expressions. The copy made by the spread
  // keeps one label from reaching the other.
  const video = { type: 'object', extraInfo: 'VideoObject' };
  declareSections(object, vn, translate, instructions, {
    lead: { object: { ...video, label: 'Video object' } },
  });
  declareSections(object, vn, translate, expressions, { lead: { object: { ...video, label: 'Object' } } });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, 'Video::VideoObject', '/objects/video');

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('Video::VideoObject', makeRenderer(service));
