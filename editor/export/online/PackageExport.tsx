/*
 * Runs the making of a package from the user's choices to the finished downloads. The exporter
 * supplies what differs between package types: the setup form, the first choice, the check for
 * completeness and the labels. The choice is kept here and handed to order from useOnlineBuild,
 * whose run and build then drive what is shown. The launch button and the payment with credits
 * both go through the same start function.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Build, BuildChoice } from '@editor/services/build';
import { hasNoneLeft } from '@editor/services/usage';
import { i18n, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Toggle } from '@ui/fields/Toggle';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Row } from '@ui/layout/Row';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useState } from 'react';
import inc from 'semver/functions/inc';
import { PackageNameWarning } from '../internal/PackageNameWarning';
import { BuildProgressAndActions } from './BuildProgressAndActions';
import { BuildQuotaCard } from './BuildQuotaCard';
import { BuildStepsProgress } from './BuildStepsProgress';
import { getBuildClock } from './buildClock';
import type { PackageExporter } from './onlineExporters';
import { onlinePipelineNames } from './pipelineNames';
import { type OnlineExportProps, useOnlineBuild } from './useOnlineBuild';

const recentBuildMs = 10 * 60_000;

/**
 * A build created 4 minutes ago counts as running, one from 12 minutes ago does not, even if still
 * pending. A missing creation time counts as 0 and so as long past.
 */
const isRunning = ({ status, createdAt = 0 }: Build): boolean =>
  status === 'pending' && getBuildClock() - createdAt < recentBuildMs;

/** Has a package made for devices or computers: what to make, the launch, and how far it is. */
export function PackageExport({ exporter, ...props }: OnlineExportProps & { exporter: PackageExporter }) {
  const { project, gameBuilds } = props;
  const [choice, setChoice] = useState<BuildChoice>(exporter.initialChoice);
  const { type } = choice;
  // Computed once, so the offered number stays put when the project's version changes later. 1.2.3
  // gives 1.2.4, and the prerelease 1.2.3-beta gives 1.2.3. A version that semver cannot read,
  // such as 1.0, gives null: the toggle is then hidden and no new version is ordered.
  const [candidateVersion] = useState(() => inc(project.getVersion(), 'patch', true));
  const [isVersionIncreased, setIsVersionIncreased] = useState(true);
  const { run, build, order, isExporting, isBusy } = useOnlineBuild(props, type, exporter.target);
  const quota = useAuthenticatedUser(({ limits }) => limits?.quotas[type]);

  // Hides the form, the quota and the launch button, leaving the steps with the downloads. A
  // failed build does not count as done, so the form stays for another try.
  const isDone = build?.status === 'complete';
  // Used for both ways to start; the launch button also requires that the quota has builds left,
  // which paying with credits does not.
  const canStart = !isBusy && exporter.isComplete(choice);
  const start = (payWithCredits: boolean) =>
    void order(choice, {
      payWithCredits,
      newVersion: exporter.needsNewVersion && isVersionIncreased ? candidateVersion : null,
    });

  return (
    <ColumnStack noMargin>
      <PackageNameWarning project={project} type={exporter.packageNameWarningType} />
      {!isDone && (
        <ColumnStack noMargin>
          <ColumnStack noMargin>
            <exporter.Setup choice={choice} onChange={setChoice} disabled={isBusy} />
          </ColumnStack>
          {exporter.needsNewVersion && quota && candidateVersion && (
            <Toggle
              labelPosition="right"
              label={t('Increase version number to {0}', { 0: candidateVersion })}
              toggled={isVersionIncreased}
              onToggle={(_event, toggled) => setIsVersionIncreased(toggled)}
              disabled={isBusy}
            />
          )}
          <BuildQuotaCard type={type} canStart={canStart} onStartBuildWithCredits={() => start(true)} />
        </ColumnStack>
      )}
      {!build && !isExporting && gameBuilds?.some((other) => other.type === type && isRunning(other)) && (
        <NoticeMessage kind="info">
          {t(
            'You have a build currently running, you can see its progress via the exports button at the bottom of this dialog.',
          )}
        </NoticeMessage>
      )}
      {build?.status === 'error' ? (
        <BuildProgressAndActions build={build} />
      ) : (
        (isExporting || run.errored || build) && <BuildStepsProgress run={run} build={build} />
      )}
      {!isBusy && !isDone && (
        <Row noMargin justifyContent="center">
          <RaisedButton
            primary
            id={`launch-export-${onlinePipelineNames[type]}-button`}
            label={i18n._(exporter.launchLabel)}
            disabled={!canStart || hasNoneLeft(quota)}
            onClick={() => start(false)}
          />
        </Row>
      )}
    </ColumnStack>
  );
}
