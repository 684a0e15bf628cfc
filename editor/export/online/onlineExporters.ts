/*
 * Describes for each type of build what a screen needs to offer it: its texts, and for packages
 * also the first choice, a check whether a choice can be ordered, and the component that edits it.
 * The choice goes into `Setup` and comes back through `onChange`, and `isComplete` judges the
 * outcome. The web build has no choice to make, so it has a name and a help page only.
 */
import type { AndroidChoice, BuildChoice, BuildType, DesktopChoice, IosChoice } from '@editor/services/build';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import type { ReactNode } from 'react';
import { AndroidSetup } from './AndroidSetup';
import { DesktopSetup } from './DesktopSetup';
import { IosSetup } from './ios/IosSetup';

export interface SetupProps<Choice extends BuildChoice> {
  /**
   * The component gets the current choice and hands back a whole new one, so targets and signing
   * options change together with their type.
   */
  choice: Choice;
  onChange(choice: Choice): void;
  /** While the game is exported and built. */
  disabled: boolean;
}

interface OnlineExporter {
  name: MessageDescriptor;
  helpPage: string;
}

/** One kind of package that the build service makes. */
export interface PackageExporter<Choice extends BuildChoice = BuildChoice> extends OnlineExporter {
  launchLabel: MessageDescriptor;
  target: 'cordova' | 'electron';
  packageNameWarningType: 'mobile' | 'desktop';
  /** App stores only take a new version with a higher number. */
  needsNewVersion?: boolean;
  initialChoice: Choice;
  /**
   * Says whether a choice has what an order needs. This and `Setup` are written as methods, whose
   * parameters TypeScript compares loosely: that lets an exporter for one choice stand where a
   * `PackageExporter` for any choice is expected.
   */
  isComplete(choice: Choice): boolean;
  Setup(props: SetupProps<Choice>): ReactNode;
}

const onlineCordovaExporter: PackageExporter<AndroidChoice> = {
  name: msg('Android'),
  helpPage: '/publishing/android',
  launchLabel: msg('Create package for Android'),
  target: 'cordova',
  packageNameWarningType: 'mobile',
  needsNewVersion: true,
  initialChoice: { type: 'cordova-build', targets: ['androidApk'], keystore: 'new' },
  // The initial choice already names a target and a keystore, so there is nothing to wait for.
  isComplete: () => true,
  Setup: AndroidSetup,
};

const onlineDesktopExporter: PackageExporter<DesktopChoice> = {
  name: msg('Windows, macOS & Linux'),
  helpPage: '/publishing/windows-macos-linux',
  launchLabel: msg('Create installation file'),
  target: 'electron',
  packageNameWarningType: 'desktop',
  initialChoice: { type: 'electron-build', targets: ['winExe'] },
  // A list without targets would order nothing: `['winExe']` is complete, `[]` isn't.
  isComplete: ({ targets }) => targets.length > 0,
  Setup: DesktopSetup,
};

const onlineWebExporter: OnlineExporter = {
  name: msg('Games website'),
  helpPage: '/publishing/web',
};

const onlineCordovaIosExporter: PackageExporter<IosChoice> = {
  name: msg('iOS'),
  helpPage: '/publishing/ios',
  launchLabel: msg('Create package for iOS'),
  target: 'cordova',
  packageNameWarningType: 'mobile',
  needsNewVersion: true,
  initialChoice: { type: 'cordova-ios-build', targets: ['iosAppStore'], signing: null },
  // Signing starts as null and stays so until a provisioning profile fits the target.
  isComplete: ({ signing }) => signing !== null,
  Setup: IosSetup,
};

/**
 * With `satisfies`, a new build type without an entry fails to compile, while each entry keeps its
 * own type of choice.
 */
export const onlineExporters = {
  'web-build': onlineWebExporter,
  'cordova-build': onlineCordovaExporter,
  'cordova-ios-build': onlineCordovaIosExporter,
  'electron-build': onlineDesktopExporter,
} satisfies Record<BuildType, OnlineExporter>;
