/** The Spine runtime is not under the MIT licence: its own is exported beside this script, to games with skeletons only. */
import {
  AtlasAttachmentLoader,
  ClippingAttachment,
  PointAttachment,
  SkeletonBinary,
  SkeletonJson,
  TextureAtlas,
} from '@esotericsoftware/spine-core';
// The package's index would also bring its asset loaders and its debug renderer into every game that has a skeleton.
import '@esotericsoftware/spine-pixi-v8/dist/darktint/DarkTintBatcher.js';
import { Spine } from '@esotericsoftware/spine-pixi-v8/dist/Spine.js';
import { SpinePipe } from '@esotericsoftware/spine-pixi-v8/dist/SpinePipe.js';
import { SpineTexture } from '@esotericsoftware/spine-pixi-v8/dist/SpineTexture.js';

export const spineRuntime = {
  AtlasAttachmentLoader,
  ClippingAttachment,
  PointAttachment,
  SkeletonBinary,
  SkeletonJson,
  Spine,
  SpinePipe,
  SpineTexture,
  TextureAtlas,
};
