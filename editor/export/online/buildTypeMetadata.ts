/*
 * Holds what the editor shows for each type of build: label, icon, estimated duration, download
 * buttons and error texts. getTimeLeft takes the estimate from getBuildTypeInfo and compares it
 * with the time since the build's last update, measured on the build service's clock. A type
 * without an entry borrows the icon and the estimate of a web build and shows its raw name as
 * label.
 */
import type { Build, BuildArtifacts, BuildType } from '@editor/services/build';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Globe, Monitor, Smartphone, TabletSmartphone } from 'lucide-react';
import { getBuildClock } from './buildClock';

interface BuildTypeInfo {
  label: MessageDescriptor;
  Icon: ReturnType<typeof outlineIcon>;
  estimatedTimeInSeconds(build: Build): number;
  completeDescription?: MessageDescriptor;
}

const buildTypeMetadata: Record<BuildType, BuildTypeInfo> = {
  'web-build': {
    label: msg('Web Build'),
    Icon: outlineIcon(Globe),
    estimatedTimeInSeconds: () => 5,
  },
  'cordova-build': {
    label: msg('Android Build'),
    Icon: outlineIcon(Smartphone),
    estimatedTimeInSeconds: () => 300,
    completeDescription: msg('You can download it on your Android phone and install it.'),
  },
  'cordova-ios-build': {
    label: msg('iOS Build'),
    Icon: outlineIcon(TabletSmartphone),
    estimatedTimeInSeconds: () => 150,
  },
  'electron-build': {
    label: msg('Windows/macOS/Linux Build'),
    Icon: outlineIcon(Monitor),
    // Without targets this gives 90 seconds, with three of them 90 + 130 * 3 = 480.
    estimatedTimeInSeconds: ({ targets }) => 90 + 130 * (targets?.length ?? 0),
  },
};

/** The service may have types that this version doesn't know. */
export const getBuildTypeInfo = ({ type }: Build): BuildTypeInfo =>
  Object.hasOwn(buildTypeMetadata, type)
    ? buildTypeMetadata[type]
    : { ...buildTypeMetadata['web-build'], label: { id: type } };

export const buildArtifactButtons: { key: keyof BuildArtifacts; displayName: MessageDescriptor }[] = [
  { key: 'apkKey', displayName: msg('Download (APK)') },
  { key: 'aabKey', displayName: msg('Download (Android App Bundle)') },
  { key: 'windowsZipKey', displayName: msg('Windows (zip)') },
  { key: 'windowsExeKey', displayName: msg('Windows (exe)') },
  { key: 'macosZipKey', displayName: msg('macOS (zip)') },
  { key: 'iosAppStoreIpaKey', displayName: msg('IPA for App Store') },
  { key: 'iosDevelopmentIpaKey', displayName: msg('IPA for testing on registered devices') },
  { key: 'linuxAppImageKey', displayName: msg('Linux (AppImage)') },
  { key: 's3Key', displayName: msg('Open build link') },
];

/**
 * Covers just the codes listed here, so looking up another one gives undefined.
 */
export const buildErrorMessages: Record<string, MessageDescriptor> = {
  'ios-app-icon-wrong-size': msg(
    "Your app icon couldn't be used because it doesn't have the right size. The app icon must be a square image (for example 1024×1024 pixels) with no transparency. Update your game's icon and start a new build.",
  ),
};

/** What a pending build shows. `progress` is from 0 to 100. */
export type BuildTimeLeft =
  { state: 'in progress'; progress: number; minutes: number } | { state: 'finishing' | 'timed out' };

/**
 * With an estimate of 300 seconds and 120 elapsed, 180 are left: progress is 40 and minutes is 3.
 * Below half a minute, minutes rounds to 0, so a web build with its 5 seconds has 0 from the
 * start.
 */
export function getTimeLeft(build: Build, now = getBuildClock()): BuildTimeLeft {
  const estimate = getBuildTypeInfo(build).estimatedTimeInSeconds(build);
  // The clock of the service may be ahead.
  const elapsed = Math.floor(Math.abs(now - (build.updatedAt ?? build.createdAt ?? now)) / 1000);
  // Zero or less once the estimate is used up, so progress stays below 100 and the division above
  // it never meets an estimate of 0.
  const left = estimate - elapsed;
  if (left > 0)
    return { state: 'in progress', progress: (100 * elapsed) / estimate, minutes: Math.round(left / 60) };
  // A build may take twice its estimate before it counts as timed out. With 300 seconds, it is
  // finishing from 300 to 600 elapsed and timed out from 601.
  return { state: left >= -estimate ? 'finishing' : 'timed out' };
}
