/*
 * Shows an online export as three vertical steps, from the local export through the upload to the
 * build. The finer steps of the export run are mapped to these three, and the active one holds the
 * details. While there is no build, those details come from the run's own progress; once a build
 * exists, its progress and downloads take their place. An error of the run comes before both.
 */
import type { Build } from '@editor/services/build';
import { t } from '@foundation/i18n';
import Step from '@mui/material/Step';
import StepContent from '@mui/material/StepContent';
import StepLabel from '@mui/material/StepLabel';
import Stepper from '@mui/material/Stepper';
import { Row } from '@ui/layout/Row';
import { LinearProgress } from '@ui/status/LinearProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import type { ExportStep } from '../ExportPipeline';
import type { ExportRun } from '../internal/useExportRun';
import { BuildProgressAndActions } from './BuildProgressAndActions';

/** The index of the step that is shown for each step of the export. */
const shownSteps: Record<ExportStep, number> = {
  '': -1,
  register: 0,
  export: 0,
  'resources-download': 0,
  compress: 1,
  upload: 1,
  'waiting-for-build': 2,
  done: 2,
};

/**
 * The register and export steps, like the steps without a text of their own, fall through to the
 * general last text.
 */
const getProgressText = (step: ExportStep): string => {
  if (step === 'resources-download') return t('Downloading game resources...');
  if (step === 'compress') return t('Compressing before upload...');
  if (step === 'upload') return t('Uploading your game...');
  return step === 'waiting-for-build' ? t('Build is starting...') : t('Export in progress...');
};

/**
 * A step with no known maximum gets a moving bar without a value, and the divisor 1 avoids a
 * division by zero. With 30 of 120 done, the value is 25.
 */
export function ExportStepProgress({ run }: { run: ExportRun<Build> }) {
  const { exportStep, stepCurrentProgress, stepMaxProgress } = run;
  return (
    <div role="status">
      <Row noMargin>
        <LinearProgress
          variant={stepMaxProgress > 0 ? 'determinate' : 'indeterminate'}
          value={(100 * stepCurrentProgress) / (stepMaxProgress || 1)}
        />
      </Row>
      <Text noMargin color="secondary">
        {getProgressText(exportStep)}
      </Text>
    </div>
  );
}

/** The way of a game from the editor to its packages. */
export function BuildStepsProgress({ run, build }: { run: ExportRun<Build>; build: Build | null }) {
  // For 'upload' the index is 1: step 0 is ticked, step 1 is open and step 2 stays empty. The
  // empty step gives -1, which opens and ticks nothing. Reaching index 2 does not tick the last
  // step; only a complete build does, and it ticks all three.
  const { exportStep, errored } = run;
  const steps = [
    { label: t('Game export'), error: t("Can't properly export the game.") },
    { label: t('Upload to build service'), error: t("Can't upload your game to the build service.") },
    { label: t('Build and download'), error: t('Build could not start or errored.') },
  ];
  return (
    <Stepper orientation="vertical" activeStep={shownSteps[exportStep]}>
      {steps.map(({ label, error }, index) => (
        <Step key={label} completed={build?.status === 'complete' || index < shownSteps[exportStep]}>
          <StepLabel error={errored && label === steps[shownSteps[exportStep]]?.label}>{label}</StepLabel>
          <StepContent>
            {index !== shownSteps[exportStep] ? null : errored ? (
              <NoticeMessage kind="error">
                {error} {t('Please check your internet connection or try again later.')}
              </NoticeMessage>
            ) : build ? (
              <BuildProgressAndActions build={build} />
            ) : (
              <ExportStepProgress run={run} />
            )}
          </StepContent>
        </Step>
      ))}
    </Stepper>
  );
}
