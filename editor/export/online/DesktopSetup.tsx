/*
 * Lets the user pick the desktop packages to build, one checkbox for each target. The choice is
 * held by the owner: each click sends up a new object, and the boxes show what comes back.
 */
import type { DesktopChoice, DesktopTarget } from '@editor/services/build';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { Checkbox } from '@ui/fields/Checkbox';
import { Text } from '@ui/text/Text';
import type { SetupProps } from './onlineExporters';

const targets: Record<DesktopTarget, MessageDescriptor> = {
  winZip: msg('Windows (zip file)'),
  winExe: msg('Windows (auto-installer file)'),
  macZip: msg('macOS (zip file)'),
  linuxAppImage: msg('Linux (AppImage)'),
};

export function DesktopSetup({ choice, onChange, disabled }: SetupProps<DesktopChoice>) {
  // Removing the target before adding it keeps it from appearing twice. From winExe and macZip,
  // ticking linuxAppImage gives winExe, macZip, linuxAppImage; unticking winExe then leaves the
  // other two. The list may become empty.
  const toggle = (target: DesktopTarget, isChosen: boolean) => {
    const others = choice.targets.filter((other) => other !== target);
    onChange({ ...choice, targets: isChosen ? [...others, target] : others });
  };
  return (
    <>
      <Text align="center">
        {t(
          'Your game will be exported and packaged online as a stand-alone game for Windows, Linux and/or macOS.',
        )}
      </Text>
      {(Object.keys(targets) as DesktopTarget[]).map((target) => (
        <Checkbox
          key={target}
          label={i18n._(targets[target])}
          checked={choice.targets.includes(target)}
          disabled={disabled}
          onCheck={(_event, isChosen) => toggle(target, isChosen)}
        />
      ))}
    </>
  );
}
