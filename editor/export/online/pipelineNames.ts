import type { BuildType } from '@editor/services/build';
import { isDesktop } from '@foundation/optionalRequire';

const variant = isDesktop ? 'local' : 'browser';

/** The launch buttons have them in their ids, at which lessons point. */
export const onlinePipelineNames: Record<BuildType, string> = {
  'web-build': `${variant}-online-web`,
  'cordova-build': `${variant}-online-cordova`,
  'cordova-ios-build': `${variant}-online-cordova-ios`,
  'electron-build': `${variant}-online-electron`,
};
