/*
 * Leads through three steps: a signing request is created by the build service and downloaded, the
 * certificate that Apple made from it is uploaded, and provisioning profiles are added. Every step
 * runs through run, which keeps a loader and a notice for that step alone. The certificate step
 * needs the request of the first step, because its uuid links the two on the service; the profile
 * step needs neither. The request lives in the state of this component and is lost when it
 * unmounts, which is why the parent is told when a request may be in use at Apple.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { buildApi } from '@editor/services/build';
import type { Session } from '@editor/services/makeServiceClient';
import { openBlobDownloadUrl } from '@foundation/files/blobs';
import { msg, t } from '@foundation/i18n';
import { getServiceErrorText } from '@foundation/services/WebApiError';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { FileChooser } from './FileChooser';
import { readFileAsBase64 } from './readFileAsBase64';

/**
 * The state of one of the three steps. run sets both fields together, so a running step has no
 * notice.
 */
interface Step {
  isRunning: boolean;
  /** What came of it, or why it failed. */
  notice: { kind: 'valid' | 'error'; text: string } | null;
}

/**
 * Shared as the first value of all three steps. It must not be mutated; run passes new objects
 * instead.
 */
const idle: Step = { isRunning: false, notice: null };

const StepNotice = ({ notice }: Step) =>
  notice && <NoticeMessage kind={notice.kind}>{notice.text}</NoticeMessage>;

interface AppleCertificateCreationPanelProps {
  /** Asks whether the request that Apple may have got can be forgotten. */
  mayForgetRequest(): Promise<boolean>;
  /** Called with true once the user has the file of a request, and with false once its certificate is here. */
  onRequestAtApple(isAtApple: boolean): void;
}

/** A request for Apple, the certificate that Apple makes from it, and profiles that use it. */
export function AppleCertificateCreationPanel({
  mayForgetRequest,
  onRequestAtApple,
}: AppleCertificateCreationPanelProps) {
  const session = useAuthenticatedUser((user) => user.session);
  const { showConfirmation } = useAlertDialogs();
  const [commonName, setCommonName] = useState('');
  const [countryName, setCountryName] = useState('');
  // Null until the service has answered. The uuid is needed later to join the certificate with
  // this request, and csrPem is the text the user downloads for Apple.
  const [request, setRequest] = useState<{ certificateRequestUuid: string; csrPem: string } | null>(null);
  const [requesting, setRequesting] = useState(idle);
  const [certifying, setCertifying] = useState(idle);
  const [addingProfile, setAddingProfile] = useState(idle);

  /** The work returns what to tell the user when it succeeds. */
  const run = async (
    setStep: (step: Step) => void,
    getErrorText: (error: unknown) => string,
    work: (session: Session) => Promise<string | null>,
  ) => {
    // Without a session nothing happens and the step keeps its notice. The check also lets work
    // receive a session that is never null.
    if (!session) return;
    // Drops the notice of the previous attempt, so that the loader isn't shown next to an outdated
    // result.
    setStep({ isRunning: true, notice: null });
    try {
      const text = await work(session);
      // A null text ends the step silently. That is used when a request was created, and when the
      // user declines a certificate of unknown type.
      setStep({ isRunning: false, notice: text ? { kind: 'valid', text } : null });
    } catch (error) {
      console.error('Error while creating a certificate:', error);
      // Errors end here and aren't thrown again, so callers can ignore the promise. The step is no
      // longer running, which enables its button for another try.
      setStep({ isRunning: false, notice: { kind: 'error', text: getErrorText(error) } });
    }
  };

  // The question comes before run, so no loader shows while the user decides, and a refusal leaves
  // the step and the current request as they were.
  const createRequest = async () => {
    if (!(await mayForgetRequest())) return;
    await run(
      setRequesting,
      () => t('An error occured while generating the Certificate Signing Request.'),
      async (session) => {
        // Empty fields fall back to defaults: with both left blank, the body is Unspecified and
        // US.
        const body = { commonName: commonName || 'Unspecified', countryName: countryName || 'US' };
        // The former request is replaced once the new one has arrived. If the call fails, the
        // former one stays and can still be used with its certificate.
        setRequest(await buildApi('POST /signing-credential/action/create-csr', { body, session }));
        // The user hasn't downloaded the new request yet, so nothing at Apple can depend on it.
        onRequestAtApple(false);
        return null;
      },
    );
  };

  // Works in two calls: the first stores the certificate and tells its serial and kind, the second
  // joins it with the request into a p12. Failures show the text that getServiceErrorText makes of
  // the error, while the other two steps show a fixed one.
  const uploadCertificate = (file: File) =>
    run(setCertifying, getServiceErrorText, async (session) => {
      // A kind that is absent from the answer is treated as unknown and leads to the question
      // below.
      const { certificateSerial, certificateKind = 'unknown' } = await buildApi(
        'POST /signing-credential/action/upload-certificate',
        { body: { certificateAsBase64: await readFileAsBase64(file) }, session },
      );
      // A known kind skips the dialog. For an unknown one the step stays in its running state
      // until the user has answered.
      const isWanted =
        certificateKind !== 'unknown' ||
        (await showConfirmation({
          level: 'warning',
          title: msg('Unknown certificate type'),
          message: msg(
            'This certificate type is unknown and might not work when building the app. Are you sure you want to continue?',
          ),
          confirmButtonLabel: msg('Continue'),
        }));
      // After a refusal the second call isn't made, although the certificate has already been
      // uploaded. The check of request is for the types: the chooser is disabled without one.
      if (!isWanted || !request) return null;
      const { certificateRequestUuid } = request;
      await buildApi('POST /signing-credential/action/create-certificate-p12', {
        body: { certificateSerial, certificateKind, certificateRequestUuid },
        session,
      });
      // Reported after the p12 has been created. If either call fails, the parent goes on warning
      // before the request is dropped, and the user can upload the certificate again.
      onRequestAtApple(false);
      return t(
        "The certificate was properly generated. Don't forget to create and upload a provisioning profile associated to it.",
      );
    });

  // Doesn't look at the request or the certificate step, so a profile can also be added for a
  // certificate that was stored earlier.
  const uploadProfile = (file: File) =>
    run(
      setAddingProfile,
      () => t('An error occured while storing the provisioning profile.'),
      async (session) => {
        const body = { mobileProvisionAsBase64: await readFileAsBase64(file) };
        // The name in the notice comes from the service's answer, not from the name of the chosen
        // file.
        const { name } = await buildApi('POST /signing-credential/action/upload-mobile-provision', {
          body,
          session,
        });
        return t(
          'The provisioning profile was properly stored ( {lastUploadedProvisioningProfileName}). If you properly uploaded the certificate before, it can now be used.',
          { lastUploadedProvisioningProfileName: name },
        );
      },
    );

  const isCertified = certifying.notice?.kind === 'valid';
  return (
    <ColumnStack noMargin>
      <Text noMargin size="sub-title">
        {t('1) Create a Certificate Signing Request and a Certificate')}
      </Text>
      <Text noMargin>
        {t(
          'Create a certificate signing request that will be asked by Apple to generate a full certificate.',
        )}
      </Text>
      <ResponsiveRowStack noMargin>
        <TextField
          fullWidth
          maxLength={64}
          floatingLabelText={t('Company name or full name')}
          value={commonName}
          onChange={(_event, text) => setCommonName(text)}
        />
        <TextField
          fullWidth
          maxLength={64}
          floatingLabelText={t('Country name')}
          value={countryName}
          onChange={(_event, text) => setCountryName(text)}
        />
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        <InlineLoader isLoading={requesting.isRunning}>
          <RaisedButton
            primary={!request}
            label={t('Create a signing request')}
            disabled={requesting.isRunning}
            onClick={() => createRequest()}
          />
        </InlineLoader>
        <RaisedButton
          primary={!!request && !isCertified}
          label={t('Download the request file')}
          disabled={!request}
          onClick={() => {
            if (!request) return;
            // The request travels inside the URL itself. It must be encoded because PEM text has
            // line breaks, and its base64 can hold characters such as + and /.
            openBlobDownloadUrl(
              `data:text/plain;charset=utf-8,${encodeURIComponent(request.csrPem)}`,
              'request.csr',
            );
            if (!isCertified) onRequestAtApple(true);
          }}
        />
      </ResponsiveRowStack>
      <StepNotice {...requesting} />

      <Text noMargin size="sub-title">
        {t('2) Upload the Certificate generated by Apple')}
      </Text>
      <MarkdownText
        allowParagraphs
        source={t(
          'Go to the [certificates](https://developer.apple.com/account/resources/certificates/list) of your Apple Developer account and click the + button. Choose **Apple Distribution** (for app store) or **Apple Development** (for testing on device), and upload the request file when you are asked for it.',
        )}
      />
      <Text noMargin>
        {t(
          'Download the certificate file (.cer) generated by Apple and upload it here. Varnoth will keep it securely stored.',
        )}
      </Text>
      <div>
        <FileChooser
          label={t('Certificate file')}
          disabled={!request || certifying.isRunning}
          isLoading={certifying.isRunning}
          onChoose={(file) => void uploadCertificate(file)}
        />
      </div>
      <StepNotice {...certifying} />

      <Text noMargin size="sub-title">
        {t('3) Upload one or more Mobile Provisioning Profiles')}
      </Text>
      <MarkdownText
        allowParagraphs
        source={t(
          'Go to the [profiles](https://developer.apple.com/account/resources/profiles/list) of your Apple Developer account and click the + button. Choose **App Store Connect** or **iOS App Development**, then *Xcode iOS Wildcard App ID*, then the certificate that you created earlier. For development, choose the [registered devices](https://developer.apple.com/help/account/devices/register-a-single-device/), too. Download the generated file and upload it here: Varnoth stores it securely.',
        )}
      />
      <div>
        <FileChooser
          label={t('Provisioning profile file')}
          disabled={addingProfile.isRunning}
          isLoading={addingProfile.isRunning}
          onChoose={(file) => void uploadProfile(file)}
        />
      </div>
      <StepNotice {...addingProfile} />
    </ColumnStack>
  );
}
