/*
 * Shows the properties of a gameplay test and the outcome of its last run. Content derives one
 * status from the run state, the last result and the values stored in the test, then spreads the
 * result over foldable sections. The result can be null; the status and figures then fall back on
 * what the test itself stores, and the sections show hints instead. Changes of the description go
 * out through onEditTest, and clicks on line numbers through onGoToLine.
 */
import type { Test } from '@core/library';
import { GameplayTestStatusChip } from '@editor/preview/gameplayTests/GameplayTestStatusChip';
import {
  type GameplayTestAssertion,
  type GameplayTestResult,
  type GameplayTestScreenshot,
  parseGameplayTestError,
} from '@editor/preview/gameplayTests/results';
import { formatGameplayTestDuration, getGameplayTestStatus } from '@editor/preview/gameplayTests/statuses';
import type { GameplayTestRunState } from '@editor/preview/gameplayTests/userRuns';
import type { GameplayTestScope } from '@editor/project/items/ProjectItemChange';
import {
  FoldableSection,
  lineStyle,
  stackStyle,
  titleStyle,
  useFolding,
} from '@editor/scene/panels/properties/sections/FoldableSection';
import { i18n, msg, t } from '@foundation/i18n';
import { getRelativeOrAbsoluteDisplayDate } from '@foundation/text/getRelativeOrAbsoluteDisplayDate';
import { FlatButton } from '@ui/buttons/FlatButton';
import { CompactTextAreaField } from '@ui/compactFields/CompactTextAreaField';
import { CompactTextField } from '@ui/compactFields/CompactTextField';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { CheckIcon, CloseIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ScrollView } from '@ui/layout/ScrollView';
import { LinearProgress } from '@ui/status/LinearProgress';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { Sparkles } from 'lucide-react';
import type { ReactNode } from 'react';
import { figuresStyle } from '../styles';
import { GameplayTestIcon } from './GameplayTestEditorToolbar';
import { type GameplayTestOutputLine, GameplayTestOutputPanel } from './GameplayTestOutputPanel';

const AiIcon = outlineIcon(Sparkles);
/**
 * Pixel limit shared by the error and console panels, so that a long log scrolls in its own box
 * instead of pushing the later sections far down.
 */
const outputMaxHeight = 240;

/**
 * Inherits the run state, so isRunning, runningFrame and lastResult arrive as props next to the
 * callbacks.
 */
export interface GameplayTestPropertiesProps extends GameplayTestRunState {
  test: Test;
  /**
   * Only chooses the hint under the name: either the project, or the extension given by
   * extensionName.
   */
  scope: GameplayTestScope;
  /** Runs a change of the test as an edit of the project. */
  onEditTest(change: () => void): void;
  onEditWithAi(): void;
  /**
   * Receives the line number attached to an error or an assertion.
   */
  onGoToLine(line: number): void;
}

/**
 * isInitiallyFolded is taken out of the props, so FoldableSection gets only the title, the
 * children and what useFolding returns. Each section calls the hook for itself, which spares
 * Content from holding any folding state.
 */
function Section({
  isInitiallyFolded = false,
  ...props
}: {
  title: string;
  isInitiallyFolded?: boolean;
  children: ReactNode;
}) {
  return <FoldableSection {...props} {...useFolding(() => isInitiallyFolded)} />;
}

const Hint = ({ children }: { children: ReactNode }) => (
  <Text noMargin size="body-small" color="secondary">
    {children}
  </Text>
);

const Figure = ({ label, children }: { label: string; children: ReactNode }) => (
  <div style={lineStyle}>
    <Text noMargin color="secondary" style={titleStyle}>
      {label}
    </Text>
    <Text noMargin style={figuresStyle}>
      {children}
    </Text>
  </div>
);

/**
 * Values of the result win over those stored in the test. The choice is made with ??, so a
 * duration or frame count of 0 in the result is kept. Assertions are read from the result alone,
 * and a getLastRunAt of 0 hides the date row.
 */
function LastRunFigures({ test, result }: { test: Test; result: GameplayTestResult | null }) {
  const assertions = result?.assertions ?? [];
  // If two of three assertions passed, the row reads "2 of 3 passed"; with no assertions the row
  // is left out.
  const passedAssertionsCount = assertions.filter(({ passed }) => passed).length;
  return (
    <>
      {test.getLastRunAt() !== 0 && (
        <Figure label={t('Ran')}>
          {getRelativeOrAbsoluteDisplayDate({
            i18n,
            dateAsNumber: test.getLastRunAt(),
            relativeLimit: 'currentWeek',
            sameDayFormat: 'timeAgo',
            sameWeekFormat: 'timeAgo',
            dayBeforeFormat: 'yesterdayAndHour',
          })}
        </Figure>
      )}
      <Figure label={t('Duration')}>
        {formatGameplayTestDuration(result?.durationMs ?? test.getLastRunDurationMs())}
      </Figure>
      <Figure label={t('Frames played')}>{result?.framesExecuted ?? test.getLastRunFramesExecuted()}</Figure>
      {assertions.length > 0 && (
        <Figure label={t('Assertions')}>
          {t('{passedAssertionsCount} of {0} passed', { passedAssertionsCount, 0: assertions.length })}
        </Figure>
      )}
    </>
  );
}

/**
 * Only a numeric line gives a link; otherwise the row is just an icon and the message. The icon
 * has an accessible title, so the outcome isn't told by shape and colour alone.
 */
function AssertionRow({
  passed,
  message,
  line,
  onGoToLine,
}: GameplayTestAssertion & { onGoToLine(line: number): void }) {
  const Icon = passed ? CheckIcon : CloseIcon;
  const color = passed ? 'var(--theme-message-valid-color)' : 'var(--theme-message-error-color)';
  return (
    <div style={{ ...lineStyle, alignItems: 'flex-start' }}>
      <Icon titleAccess={passed ? t('Passed') : t('Failed')} style={{ fontSize: 16, marginTop: 2, color }} />
      <Text noMargin allowSelection style={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
        {message}
      </Text>
      {typeof line === 'number' && (
        <Text noMargin noShrink>
          <Link href="#" onClick={() => onGoToLine(line)}>
            {t('Line {line}', { line })}
          </Link>
        </Text>
      )}
    </div>
  );
}

/**
 * jpegBase64 must be the bare base64 data, because the prefix of the data URL is added here.
 */
function Screenshot({ label, frame, jpegBase64 }: GameplayTestScreenshot) {
  // An empty or missing label falls back on the frame number, as in "Frame 120". The caption also
  // serves as the image's alternative text.
  const caption = label ? String(label) : t('Frame {0}', { 0: frame });
  return (
    <figure style={{ margin: 0, minWidth: 0 }}>
      <img
        src={`data:image/jpeg;base64,${jpegBase64}`}
        alt={caption}
        style={{ display: 'block', width: '100%', borderRadius: 4 }}
      />
      <Text noMargin size="body-small" color="secondary" style={textEllipsisStyle}>
        {caption}
      </Text>
    </figure>
  );
}

/**
 * The name sits in a disabled field with an empty onChange, so of the test's own data only the
 * description can be edited here. The result sections keep reading lastResult during a run, while
 * the figures are hidden until it ends.
 */
function Content(props: GameplayTestPropertiesProps) {
  const { test, scope, isRunning, runningFrame, lastResult, onGoToLine } = props;
  // A run that has no frame yet is still launching. The comparison is with null, so frame 0
  // already counts as running.
  const runningStatus = runningFrame === null ? 'launching' : 'running';
  // A run in progress takes precedence over the previous outcome: a failed test that is started
  // again shows as launching. Otherwise the last result decides, and without one the status stored
  // in the test.
  const status = isRunning ? runningStatus : (lastResult?.status ?? getGameplayTestStatus(test));
  // The defaults cover a null result as well as a result that lacks one of these lists, so the
  // lists can be mapped without checks. The sections still test lastResult itself, to tell a run
  // that reported nothing from the absence of a result.
  const { assertions = [], errors = [], consoleLogs = [], screenshots = [] } = lastResult ?? {};
  const errorLines = errors.map(parseGameplayTestError).map(
    ({ line, message }): GameplayTestOutputLine => ({
      level: 'error',
      message,
      ...(line && { prefix: t('Line {line}:', { line }), onClickPrefix: () => onGoToLine(line) }),
    }),
  );

  return (
    <div id="gameplay-test-properties" style={{ ...stackStyle, padding: 8 }}>
      <div style={lineStyle}>
        <GameplayTestIcon style={{ fontSize: 18 }} />
        <Text noMargin style={titleStyle}>
          {t('Gameplay test')}
        </Text>
        <GameplayTestStatusChip size="small" status={status} />
      </div>
      <CompactTextField disabled aria-label={t('Name')} value={test.getName()} onChange={() => {}} />
      <Hint>
        {scope.type === 'project'
          ? t('Test of the project')
          : t('Test of the extension {0}', { 0: scope.extensionName })}
      </Hint>
      {isRunning && (
        <>
          <div style={lineStyle}>
            <LinearProgress variant="indeterminate" />
          </div>
          <Hint>
            {runningFrame === null
              ? t('Starting the game...')
              : t('Playing the game - frame {runningFrame}', { runningFrame })}
          </Hint>
        </>
      )}
      <FlatButton
        fullWidth
        color="ai"
        leftIcon={<AiIcon style={{ fontSize: 16 }} />}
        label={t('Edit with AI')}
        onClick={props.onEditWithAi}
      />

      <Section title={t('Description')}>
        <CompactTextAreaField
          rows={3}
          placeholder={msg('What does this test verify?')}
          value={test.getDescription()}
          onChange={(description) => props.onEditTest(() => test.setDescription(description))}
        />
      </Section>
      <Section title={t('Last run')}>
        <div>
          <GameplayTestStatusChip status={status} />
        </div>
        {status === 'never-run' ? (
          <Hint>{t('Run the test to see here how the game behaved.')}</Hint>
        ) : (
          !isRunning && <LastRunFigures test={test} result={lastResult} />
        )}
      </Section>
      <Section title={t('Assertions')}>
        {assertions.map((assertion, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the assertions of a result never move
          <AssertionRow key={index} {...assertion} onGoToLine={onGoToLine} />
        ))}
        {assertions.length === 0 && (
          <Hint>
            {lastResult
              ? t('This run did not check anything.')
              : t('The checks made by the test (with harness.assert) will be listed here.')}
          </Hint>
        )}
      </Section>
      <Section title={t('Errors')}>
        <GameplayTestOutputPanel
          canCopy
          maxHeight={outputMaxHeight}
          lines={errorLines}
          placeholder={
            lastResult
              ? t('No error: the test ran until the end.')
              : t('Errors of the test and of the game will be shown here.')
          }
        />
      </Section>
      <Section title={t('Console')} isInitiallyFolded>
        <GameplayTestOutputPanel
          canCopy
          maxHeight={outputMaxHeight}
          lines={consoleLogs.map(({ level, message }) => ({ level, message }))}
          placeholder={
            lastResult
              ? t('The game did not log anything during this run.')
              : t('Everything logged by the game with `console.log` while the test runs will be shown here.')
          }
        />
      </Section>
      {screenshots.length > 0 && (
        <Section title={t('Screenshots')}>
          <div
            style={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fit, minmax(160px, 1fr))', gap: 8 }}
          >
            {screenshots.map((screenshot, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the screenshots of a result never move
              <Screenshot key={index} {...screenshot} />
            ))}
          </div>
        </Section>
      )}
    </div>
  );
}

/**
 * An error boundary catches only what its descendants throw while rendering, so the reading of the
 * test and its result is done in Content, below it, and not here.
 */
export const GameplayTestProperties = (props: GameplayTestPropertiesProps) => (
  <ErrorBoundary componentTitle={t('Gameplay test properties')} scope="gameplay-test-editor-properties">
    <ScrollView style={{ overflowX: 'hidden' }}>
      <Content {...props} />
    </ScrollView>
  </ErrorBoundary>
);
