import { type MessageDescriptor, msg } from '@foundation/i18n';

export interface ResolutionPreset {
  label: MessageDescriptor;
  width: number;
  height: number;
  orientation: 'portrait' | 'landscape' | 'default';
}

export const resolutionPresets = {
  mobilePortrait: { label: msg('Mobile portrait'), width: 720, height: 1280, orientation: 'portrait' },
  desktopMobileLandscape: {
    label: msg('Desktop & Mobile landscape'),
    width: 1280,
    height: 720,
    orientation: 'landscape',
  },
  desktopHD: { label: msg('Desktop Full HD'), width: 1920, height: 1080, orientation: 'default' },
  /** The user types the size: this is what the fields start with. */
  custom: { label: msg('Custom size'), width: 800, height: 600, orientation: 'default' },
} as const satisfies Record<string, ResolutionPreset>;

export type ResolutionPresetName = keyof typeof resolutionPresets;
