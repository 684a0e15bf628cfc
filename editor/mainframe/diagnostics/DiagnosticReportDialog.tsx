/*
 * Shows what is wrong in a project's events, from two independent sources. scanProject yields
 * single errors with a location and an event path, which are split into missing instructions,
 * grouped by extension, and invalid parameters, listed one by one. The project's own diagnostic
 * report yields one report per scene, which summarizeSceneReport turns into table rows. Locations
 * of scanned errors are links that close the dialog and go to the event, whereas rows of scene
 * reports are plain text. A toggle at the bottom edits the preference for opening the report at
 * each preview.
 */
import type { Project } from '@core/library';
import { getFunctionNameFromType } from '@editor/extensions/functionTypes';
import { previewPreferences } from '@editor/preview/preferences';
import { type DiagnosticError, groupDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { mapFor } from '@editor/project/mapFor';
import { type EventsLocation, useNavigation } from '@editor/workbench/useNavigation';
import { msg, t } from '@foundation/i18n';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { IconButton } from '@ui/buttons/IconButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Toggle } from '@ui/fields/Toggle';
import { Table } from '@ui/lists/Table';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { ChevronDown, ChevronUp } from 'lucide-react';
import { type ReactNode, useMemo, useState } from 'react';
import { scanProject } from './scanProject';
import { summarizeSceneReport } from './summarizeSceneReport';

/**
 * Serves as more than a label: renderLink uses it as React key, and the rows of missing
 * instructions use it to tell whether two errors are in the same place. An error in a scene named
 * Level 1 gives "scene: Level 1".
 */
const getLocationText = ({ locationType, locationName }: DiagnosticError) =>
  `${locationType}: ${locationName}`;

/**
 * Translates the location of an error into the terms of the workbench. An extension's error is
 * passed on with its other fields, with the extension's name as name, since locationName isn't
 * what the navigation looks up there. Otherwise "scene" becomes "layout", and whatever else
 * remains is taken for external events, so a new location type would need its own case here.
 */
const getLocation = (error: DiagnosticError): EventsLocation =>
  error.locationType === 'extension'
    ? { ...error, name: error.extensionName }
    : {
        locationType: error.locationType === 'scene' ? 'layout' : 'external-events',
        name: error.locationName,
      };

/**
 * The behavior is added in brackets because functions of different behaviors can share a name. The
 * result is also what duplicates are recognized by in the table of missing instructions.
 */
function getInstructionName({ instructionType }: DiagnosticError): string {
  const { name, behaviorName } = getFunctionNameFromType(instructionType);
  return behaviorName ? `${name} (${behaviorName})` : name;
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section style={{ display: 'flex', flexDirection: 'column', gap: 8, marginBottom: 20 }}>
    <Text size="block-title" noMargin>
      {title}
    </Text>
    {children}
  </section>
);

/**
 * Shows one instruction, cut to a single line if it is long. The fold state belongs to the row, so
 * that each sentence unfolds by itself.
 */
function InstructionSentence({ error: { isCondition, instructionSentence } }: { error: DiagnosticError }) {
  const [isUnfolded, setIsUnfolded] = useState(false);
  // A sentence of exactly 60 characters is still shown in full; from 61 on it starts folded, with
  // a tooltip and a button. Clicking a short sentence flips the state too, but this has no visible
  // effect, as the style, the tooltip and the button all depend on isLong.
  const isLong = instructionSentence.length > 60;
  return (
    <div style={{ display: 'flex', alignItems: 'flex-start' }}>
      {/* biome-ignore lint/a11y: the button beside it does the same for the keyboard */}
      <span
        onClick={() => setIsUnfolded(!isUnfolded)}
        title={isLong ? instructionSentence : undefined}
        style={{ flex: 1, ...(isLong && !isUnfolded && textEllipsisStyle) }}
      >
        <b>{isCondition ? t('Condition') : t('Action')}</b> {instructionSentence}
      </span>
      {isLong && (
        <IconButton
          size="small"
          style={{ padding: 0 }}
          tooltip={isUnfolded ? msg('Show less') : msg('Show more')}
          onClick={() => setIsUnfolded(!isUnfolded)}
        >
          {isUnfolded ? <ChevronUp size={16} /> : <ChevronDown size={16} />}
        </IconButton>
      )}
    </div>
  );
}

/**
 * Expects to be mounted when the report is wanted and unmounted by onClose, since it has no closed
 * state of its own.
 */
export function DiagnosticReportDialog({ project, onClose }: { project: Project; onClose(): void }) {
  const { openDiagnosticReportAutomatically } = previewPreferences;
  const isOpenedAutomatically = usePreference(openDiagnosticReportAutomatically);
  const { set: setPreference } = usePreferences();
  const { onNavigateToEvent } = useNavigation();
  // Scanning walks the project's events, so it is repeated only for another project object and not
  // at each render, for instance when the toggle is flipped.
  const errors = useMemo(() => scanProject(project), [project]);
  // Every type other than "missing-instruction" counts as an invalid parameter. The two sections
  // thus cover all errors without overlap: with 10 errors of which 7 are invalid, 3 are missing
  // instructions.
  const invalid = errors.filter(({ type }) => type !== 'missing-instruction');
  const missingInstructionsCount = errors.length - invalid.length;
  const report = project.getWholeProjectDiagnosticReport();
  // Scenes without problems have a report too. They must be dropped here, or they would get empty
  // sections and keep the message that there are no issues from showing.
  const sceneReports = mapFor(0, report.count(), (index) => report.get(index)).filter(
    (scene) => scene.count() > 0,
  );

  // Used by both tables. The whole error is needed and not just its text, because the link leads
  // to the event at eventPath within the location.
  const renderLink = (error: DiagnosticError) => (
    <div key={getLocationText(error)}>
      <Link
        href="#"
        onClick={() => {
          // The dialog is closed before navigating, so that it doesn't stay over the editor that
          // is about to show the event.
          onClose();
          onNavigateToEvent(getLocation(error), error.eventPath);
        }}
      >
        {getLocationText(error)}
      </Link>
    </div>
  );
  // Builds one row per extension. Instruction names are made unique by a Set, and locations by
  // keeping an error only if it is the first with its location text. For errors in "scene: A",
  // "scene: A" and "scene: B", findIndex gives 0, 0 and 2, so the errors at 0 and 2 remain. The
  // link of a location therefore leads to its first error, and the React keys within a cell stay
  // unique.
  const missingRows = [...groupDiagnosticErrors(errors).missingInstructions].map(
    ([extensionName, missing]) => [
      <Text key="name" size="body2" color="error" noMargin>
        {extensionName}
      </Text>,
      [...new Set(missing.map(getInstructionName))].join(', '),
      missing
        .filter(
          (error, index) =>
            missing.findIndex((other) => getLocationText(other) === getLocationText(error)) === index,
        )
        .map(renderLink),
    ],
  );

  // The sections are independent and any of them can be absent; the notice appears only if both
  // sources are empty. The number in the title of the missing instructions counts errors, so it
  // can exceed the number of rows, which are per extension. Invalid parameters get a row per
  // error, so there a location can appear repeatedly.
  return (
    <Dialog
      open
      id="diagnostic-report-dialog"
      title={t('Diagnostic report')}
      maxWidth="md"
      onRequestClose={onClose}
      onApply={onClose}
      actions={[
        <DialogPrimaryButton key="close" id="close-button" primary label={t('Close')} onClick={onClose} />,
      ]}
      secondaryActions={[
        <Toggle
          key="automatically"
          label={t('Generate report at each preview')}
          labelPosition="right"
          toggled={isOpenedAutomatically}
          onToggle={(_event, isOn) => setPreference(openDiagnosticReportAutomatically, isOn)}
        />,
      ]}
    >
      {errors.length + sceneReports.length === 0 && (
        <NoticeMessage kind="info">{t('No issues found in your project.')}</NoticeMessage>
      )}
      {missingInstructionsCount > 0 && (
        <Section
          title={t('Missing actions/conditions/expressions ( {missingInstructionsCount})', {
            missingInstructionsCount,
          })}
        >
          <NoticeMessage kind="warning">
            {t(
              "The following actions, conditions, or expressions no longer exist in their extensions. This can happen when an extension's API has changed or when functionality has been removed. Update or remove these instructions.",
            )}
          </NoticeMessage>
          <Table columns={[t('Extension'), t('Missing instructions'), t('Location')]} rows={missingRows} />
        </Section>
      )}
      {invalid.length > 0 && (
        <Section
          title={t('Invalid parameters in events ({invalidParametersCount})', {
            invalidParametersCount: invalid.length,
          })}
        >
          <NoticeMessage kind="error">
            {t(
              'The following events have invalid parameters (shown with red underline in the events sheet). Click a location to navigate there.',
            )}
          </NoticeMessage>
          <Table
            columns={[t('Location'), t('Instruction')]}
            columnWidths={['33%']}
            rows={invalid.map((error) => [
              renderLink(error),
              <InstructionSentence key="sentence" error={error} />,
            ])}
          />
        </Section>
      )}
      {sceneReports.map((scene) => (
        <Section key={scene.getSceneName()} title={scene.getSceneName()}>
          <Table rows={summarizeSceneReport(scene)} />
        </Section>
      ))}
    </Dialog>
  );
}
