/*
 * Shows the profiler in one of three states: running, finished with results, or never run. The
 * caller owns the output and the running flag, and gets start and stop requests through callbacks;
 * the state kept here is which sections are collapsed. The measures go through the builders of
 * profilerFigures, so the components lay out texts that are already formatted. Each row passes the
 * length of its bar to the table's styles through a CSS variable.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { StatusChip, StatusChipDot } from '@ui/chips/StatusChip';
import { ScrollView } from '@ui/layout/ScrollView';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { LinearProgress } from '@ui/status/LinearProgress';
import { Text } from '@ui/text/Text';
import { type CSSProperties, useState } from 'react';
import { FoldToggle } from '../FoldToggle';
import { figuresStyle, paneStyle } from '../styles';
import {
  buildMeasuresRows,
  buildProfilerSummary,
  type ProfilerMeasures,
  type ProfilerOutput,
} from './profilerFigures';

/**
 * A row's bar is its background, a gradient that turns transparent at --profiler-share, which
 * MeasuresTable sets on the row. The final stop at 0 lies before the previous one, so CSS moves it
 * up to that point and the bar ends in a sharp edge. In the first column, a width of 100% with a
 * maximum of 0 lets long names be cut with an ellipsis instead of widening the table.
 */
const Table = styled('table')({
  width: '100%',
  borderCollapse: 'collapse',
  fontSize: 12,
  ...figuresStyle,
  '& th, & td': { padding: '2px 4px', textAlign: 'right' },
  '& th': { fontWeight: 'normal', color: 'var(--theme-text-secondary-color)' },
  // The names take the room that the figures leave.
  '& tr > :first-of-type': { width: '100%', maxWidth: 0, minWidth: 130, textAlign: 'left' },
  '& tbody tr': {
    borderTop: '1px solid var(--theme-toolbar-separator-color)',
    background:
      'linear-gradient(to right, color-mix(in srgb, var(--theme-link-color) 25%, transparent) var(--profiler-share), transparent 0)',
  },
  '& .root': { fontWeight: 'bold' },
  '& .name': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
});

function MeasuresTable({ profilerMeasures }: { profilerMeasures: ProfilerMeasures }) {
  // Holds the paths of closed rows, not of open ones, so that everything starts open. The choice
  // is lost when a new run starts, because Profiler then shows its progress view and unmounts the
  // table.
  const [collapsedPaths, setCollapsedPaths] = useState<string[]>([]);
  return (
    <Table>
      <thead>
        <tr>
          <th>{t('Section name')}</th>
          <th>{t('Time (ms)')}</th>
          <th>{t('% of parent')}</th>
          <th>{t('% of total')}</th>
        </tr>
      </thead>
      <tbody>
        {buildMeasuresRows(profilerMeasures, collapsedPaths).map(({ path, name, depth, ...row }) => {
          // Rows are told apart by path, since sections of the same name can occur under different
          // parents.
          const isOpen = !collapsedPaths.includes(path);
          const toggle = () =>
            setCollapsedPaths(
              isOpen ? [...collapsedPaths, path] : collapsedPaths.filter((other) => other !== path),
            );
          // A row without subsections gets no onToggle, as there is nothing to fold. The cast is
          // needed because CSSProperties does not know custom properties such as --profiler-share.
          return (
            <tr
              key={path}
              className={depth === 0 ? 'root' : undefined}
              style={{ '--profiler-share': `${row.share}%` } as CSSProperties}
            >
              <td>
                <div style={{ display: 'flex', alignItems: 'center', paddingLeft: 12 * depth }}>
                  <FoldToggle
                    name={name}
                    isOpen={isOpen}
                    onToggle={row.hasSubsections ? toggle : undefined}
                  />
                  <span className="name" title={name}>
                    {name}
                  </span>
                </div>
              </td>
              <td>{row.time}</td>
              <td>{row.percentOfParent}</td>
              <td>{row.percentOfTotal}</td>
            </tr>
          );
        })}
      </tbody>
    </Table>
  );
}

/**
 * Cards use their label as key, so two cards of one summary must not share a label. Without
 * average measures the table is left out, while its heading stays.
 */
const Results = ({ output }: { output: ProfilerOutput }) => (
  <ScrollView>
    <div style={{ padding: '0 8px 8px' }}>
      <Text size="sub-title">{t('Summary')}</Text>
      <div style={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(130px, 1fr))', gap: 6 }}>
        {buildProfilerSummary(output).map(({ label, value, note }) => (
          <div
            key={label}
            style={{
              padding: '6px 8px',
              borderRadius: 6,
              backgroundColor: 'var(--theme-hover-background-color)',
            }}
          >
            <Text noMargin size="body-small" color="secondary">
              {label}
            </Text>
            <Text noMargin size="block-title" style={figuresStyle}>
              {value}
            </Text>
            {note && (
              <Text noMargin size="body-small" color="secondary">
                {note}
              </Text>
            )}
          </div>
        ))}
      </div>
      <Text size="sub-title">{t('Time spent in each section of a frame')}</Text>
      {output.framesAverageMeasures && <MeasuresTable profilerMeasures={output.framesAverageMeasures} />}
    </div>
  </ScrollView>
);

interface ProfilerProps {
  /**
   * Undefined leads to the Never run view, unless a run is in progress.
   */
  profilerOutput: ProfilerOutput | undefined;
  profilingInProgress: boolean;
  onStart(): void;
  onStop(): void;
}

const headerStyle: CSSProperties = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  gap: 8,
  padding: 8,
};

export function Profiler({ profilerOutput, profilingInProgress, onStart, onStop }: ProfilerProps) {
  // Checked first, so the results of an earlier run stay hidden while a new one is in progress.
  if (profilingInProgress)
    return (
      <div style={paneStyle}>
        <div style={headerStyle}>
          <StatusChip size="small" tone="progress" loading label={t('Profiling...')} />
          <FlatButton label={t('Stop profiling')} onClick={onStop} />
        </div>
        <LinearProgress variant="indeterminate" style={{ flex: 'none', height: 2 }} />
        <CenteredEmptyMessage>
          {t('Profiling: stop it after a few seconds to see the results.')}
        </CenteredEmptyMessage>
      </div>
    );
  // Restart and Start profiling both call onStart; what differs is whether there is a last run to
  // show.
  return profilerOutput ? (
    <div style={paneStyle}>
      <div style={headerStyle}>
        <StatusChip size="small" tone="info" label={t('Last run')} />
        <FlatButton label={t('Restart')} onClick={onStart} />
      </div>
      <Results output={profilerOutput} />
    </div>
  ) : (
    <div style={paneStyle}>
      <div style={headerStyle}>
        <StatusChip size="small" icon={<StatusChipDot />} label={t('Never run')} />
        <RaisedButton primary label={t('Start profiling')} onClick={onStart} />
      </div>
      <CenteredEmptyMessage>
        {t('Start profiling and then stop it after a few seconds to see the results.')}
      </CenteredEmptyMessage>
    </div>
  );
}
