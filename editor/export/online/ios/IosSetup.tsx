/*
 * Lets the user choose the kind of iOS package and the credentials that sign and upload it. All
 * choices live in the parent's choice object and are changed through onChange with a copy. The
 * stored credentials are loaded here, narrowed to the chosen target and offered in the select
 * fields; a choice that doesn't fit them is corrected in an effect. The dialog that manages
 * credentials gets the same loaded data and the same refresh, so its changes show up in the fields
 * as well.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { IosChoice, IosTarget } from '@editor/services/build';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import type { SetupProps } from '../onlineExporters';
import { RadioChoice } from '../RadioChoice';
import { SigningCredentialsDialog } from './SigningCredentialsDialog';
import {
  filterSigningCredentialsForTarget,
  getValidSigningOptions,
  selectAuthKey,
  selectProvisioningProfile,
} from './signingOptions';
import { useSigningCredentials } from './useSigningCredentials';

/**
 * The order is that of the radio buttons. The values also decide which credentials are offered and
 * whether an Auth Key is asked for.
 */
const targets: { value: IosTarget; label: MessageDescriptor }[] = [
  {
    value: 'iosDevelopment',
    label: msg('Development (debugging & testing on a registered iPhone/iPad)'),
  },
  { value: 'iosAppStore', label: msg('Apple App Store') },
];

export function IosSetup(props: SetupProps<IosChoice>) {
  const { choice, onChange, disabled } = props;
  // A maximum of exactly 0 hides the options. Missing limits or a missing quota give undefined,
  // which is not 0, so the options are shown then.
  const isAllowed = useAuthenticatedUser(({ limits }) => limits?.quotas['cordova-ios-build']?.max !== 0);
  return (
    <>
      <Text align="center">{t('Package the game for iOS, using your Apple Developer account.')}</Text>
      {isAllowed && (
        <>
          <RadioChoice
            label={t('Type of package')}
            options={targets}
            value={choice.targets[0]}
            onChange={(target) => onChange({ ...choice, targets: [target] })}
            disabled={disabled}
          />
          <IosSigningOptionsChooser {...props} />
        </>
      )}
    </>
  );
}

/** With which certificate an app is signed, and with which key it is uploaded. */
function IosSigningOptionsChooser({ choice, onChange, disabled }: SetupProps<IosChoice>) {
  // Kept whole because it is spread into the dialog. The fields and the dialog thus share one list
  // and one refresh.
  const loaded = useSigningCredentials();
  const { credentials, error, refresh } = loaded;
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  // One target is used at a time: the radio buttons above store a list with a single entry.
  const [target] = choice.targets;
  // Can be empty until a profile is chosen. The Auth Key field is disabled until then, because
  // selectAuthKey works on an existing choice.
  const { signing } = choice;
  // While the credentials are missing this works on an empty list, so the code below can read
  // certificates and authKeys without checks.
  const usable = filterSigningCredentialsForTarget(credentials ?? [], target);
  const { certificates, authKeys } = usable;

  // Before the credentials have arrived the choice is left alone. Checking it against the empty
  // lists of that moment could discard a choice that is still good.
  const valid = credentials ? getValidSigningOptions(signing, usable) : signing;
  // Compares the contents, since a new object with the same values must not count as a change.
  const hasChanged = JSON.stringify(valid) !== JSON.stringify(signing);
  // Runs after every render, and hasChanged is what stops it: once the parent passes the corrected
  // choice back, both texts are equal. getValidSigningOptions must therefore leave its own result
  // unchanged, or onChange would be called again and again. The call sits in an effect because a
  // parent's state must not be updated while this component renders.
  useEffect(() => {
    if (hasChanged) onChange({ ...choice, signing: valid });
  });

  // Stands in for the real options and is disabled, so it can't be chosen. The failure text
  // arrives translated.
  const loadingOption = (failure: string) => (
    <SelectOption shouldNotTranslate value="" label={error ? failure : t('Loading...')} disabled />
  );
  // With loaded credentials, an empty list asks the user to add something and a filled one to
  // choose: no certificates gives 'Add a certificate/profile first'.
  const getHint = (options: readonly unknown[], choose: MessageDescriptor, add: MessageDescriptor) =>
    !credentials ? msg('Loading...') : options.length > 0 ? choose : add;
  const openDialog = () => setIsDialogOpen(true);

  return (
    <ColumnStack noMargin>
      <ResponsiveRowStack noMargin alignItems="center">
        <SelectField
          fullWidth
          floatingLabelText={t('Certificate and provisioning profile')}
          value={signing?.mobileProvisionUuid ?? ''}
          translatableHintText={getHint(
            certificates,
            msg('Choose a provisioning profile'),
            msg('Add a certificate/profile first'),
          )}
          onChange={(_event, _index, uuid) =>
            onChange({ ...choice, signing: selectProvisioningProfile(signing, usable, uuid) })
          }
          disabled={disabled}
        >
          {credentials
            ? certificates.flatMap(({ name, hasCertificateReady, provisioningProfiles }) =>
                provisioningProfiles.map((profile) => (
                  <SelectOption
                    shouldNotTranslate
                    key={profile.uuid}
                    value={profile.uuid}
                    label={`${profile.name} (${name})`}
                    disabled={!hasCertificateReady}
                  />
                )),
              )
            : loadingOption(t('Error loading certificates.'))}
        </SelectField>
        {certificates.length > 0 ? (
          <FlatButton
            label={t('Add or edit')}
            disabled={disabled}
            onClick={openDialog}
            style={{ flexShrink: 0 }}
          />
        ) : (
          <RaisedButton primary label={t('Add new')} disabled={disabled} onClick={openDialog} />
        )}
      </ResponsiveRowStack>
      {target === 'iosAppStore' && (
        <SelectField
          fullWidth
          floatingLabelText={t('Auth Key for upload to App Store Connect')}
          value={signing?.authKeyApiKey ?? ''}
          translatableHintText={getHint(authKeys, msg('Choose a Auth Key'), msg('Add an Auth Key first'))}
          onChange={(_event, _index, apiKey) =>
            signing && onChange({ ...choice, signing: selectAuthKey(signing, apiKey) })
          }
          disabled={disabled || !signing}
        >
          {credentials
            ? authKeys.map(({ name, apiKey, hasAuthKeyReady }) => (
                <SelectOption
                  shouldNotTranslate
                  key={apiKey}
                  value={apiKey}
                  label={`${name} (${apiKey})`}
                  disabled={!hasAuthKeyReady}
                />
              ))
            : loadingOption(t('Error loading Auth Keys.'))}
        </SelectField>
      )}
      {isDialogOpen && (
        <SigningCredentialsDialog
          {...loaded}
          onClose={() => {
            setIsDialogOpen(false);
            // Credentials may have been added or removed in the dialog. The effect above then
            // checks the choice against the new list.
            void refresh();
          }}
        />
      )}
    </ColumnStack>
  );
}
