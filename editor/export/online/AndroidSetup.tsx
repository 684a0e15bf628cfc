/*
 * Lets the user choose the type of Android package and, for an app bundle, the upload key. The
 * component keeps no copy of the choice: each pick passes a whole new object to onChange, and the
 * radio buttons show what comes back through the props. Its only own state is whether the signing
 * dialog is open.
 */
import type { AndroidChoice, AndroidTarget } from '@editor/services/build';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Row } from '@ui/layout/Row';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { SetupProps } from './onlineExporters';
import { RadioChoice } from './RadioChoice';

/**
 * Built once when the module loads, so the labels are descriptors from msg, while the texts in the
 * component call t at each render.
 */
const targets: { value: AndroidTarget; label: ReturnType<typeof msg> }[] = [
  { value: 'androidApk', label: msg('APK (for testing on device or sharing outside Google Play)') },
  {
    value: 'androidAppBundle',
    label: msg('Android App Bundle (.AAB file, for publishing on Google Play)'),
  },
];

/**
 * The value goes into choice.keystore as it is. The custom key is listed but marked as disabled.
 */
const keystores = [
  { value: 'new', label: msg('Default upload key (recommended)') },
  {
    value: 'old',
    label: msg(
      'Old, legacy upload key (only if you used to publish your game as an APK and already activated Play App Signing)',
    ),
  },
  { value: 'custom', label: msg('Custom upload key (not available yet)'), disabled: true },
];

/**
 * Both handlers spread the old choice, so changing one part keeps the other. Someone who picks the
 * "old" key for a bundle and then switches to an APK still has "old" in the choice; only the
 * button for signing options is disabled.
 */
export function AndroidSetup({ choice, onChange, disabled }: SetupProps<AndroidChoice>) {
  // A key picked in the dialog is passed on at once, so closing has nothing to save or undo.
  const [isSigningDialogOpen, setIsSigningDialogOpen] = useState(false);
  const close = () => setIsSigningDialogOpen(false);
  // The choice holds a list, but only its first target is shown, and a pick replaces the list with
  // a single entry.
  const [target] = choice.targets;
  return (
    <>
      <Text align="center">
        {t(
          'Packaging your game for Android will create an APK file that can be installed on Android phones or an Android App Bundle that can be published to Google Play.',
        )}
      </Text>
      <RadioChoice
        label={t('Type of package')}
        options={targets}
        value={target}
        onChange={(target) => onChange({ ...choice, targets: [target] })}
        disabled={disabled}
      />
      <Row noMargin justifyContent="flex-end">
        <FlatButton
          label={t('Signing options')}
          disabled={disabled || target !== 'androidAppBundle'}
          onClick={() => setIsSigningDialogOpen(true)}
        />
      </Row>
      {isSigningDialogOpen && (
        <Dialog
          open
          title={t('Signing options')}
          maxWidth="sm"
          onRequestClose={close}
          actions={[
            <DialogPrimaryButton key="close" primary keyboardFocused label={t('Close')} onClick={close} />,
          ]}
          secondaryActions={[
            <HelpButton key="help" helpPagePath="/publishing/android/play-store/upgrading-from-apk-to-aab" />,
          ]}
        >
          <Text>
            {t('Choose the upload key to use to identify your Android App Bundle.')}{' '}
            {t(
              "In most cases you don't need to change this. Use the old upload key if you used to publish your game as an APK and activated Play App Signing before you switched to Android App Bundle.",
            )}
          </Text>
          <RadioChoice
            label={t('Upload key')}
            options={keystores}
            value={choice.keystore}
            onChange={(keystore) => onChange({ ...choice, keystore })}
          />
        </Dialog>
      )}
    </>
  );
}
