/*
 * Draws a link event: a sentence with the clickable name of what is included, and a button that
 * opens it. The name is looked up among the external events first and the scenes second, both to
 * draw it and to open it, so a name found in both means the external events. Outside a scene, a
 * notice takes the place of the sentence.
 */
import type { Layout, Project } from '@core/library';
import { useNavigation } from '@editor/workbench/useNavigation';
import { msg, t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';
import Tooltip from '@mui/material/Tooltip';
import { IconButton } from '@ui/buttons/IconButton';
import { InfoIcon, OpenInNewIcon } from '@ui/icons/icons';
import clsx from 'clsx';
import { useRowView } from '../tree/viewContexts';
import type { EventRendererProps } from './EventRenderersRegistry';
import { EventFieldPart, InvalidParameterValue } from './SentencePart';

/**
 * An empty name becomes a prompt, and a name that the project doesn't have is marked as invalid.
 * The name of a scene is drawn plain.
 */
function LinkTarget({ project, layout, target }: { project: Project; layout: Layout; target: string }) {
  if (!target) return t('<Enter the name of external events>');
  if (!project.hasExternalEventsNamed(target))
    return project.hasLayoutNamed(target) ? target : <InvalidParameterValue>{target}</InvalidParameterValue>;
  // External events are looked up by name only after the check above found them. If they are
  // associated with "Level1", they are drawn plain in "Level1" and with the warning icon in
  // "Level2".
  if (project.getExternalEvents(target).getAssociatedLayout() === layout.getName()) return target;
  const warning = (
    <>
      <b>{t('Owned by another scene')}</b>
      <br />
      {t('Ensure this scene has the same objects, behaviors and variables as the ones used in these events.')}
    </>
  );
  return (
    <>
      <Tooltip title={warning}>
        <span>
          <InfoIcon className="icon" />
        </span>
      </Tooltip>
      {target}
    </>
  );
}

export function LinkEventRenderer({ event, idPrefix, disabled }: EventRendererProps) {
  const link = vn.asLinkEvent(event);
  // The layout is absent when the sheet isn't that of a scene, and LinkTarget needs one to compare
  // with.
  const { project, layout } = useRowView().projectScopedContainersAccessor.getScope();
  const { onOpenExternalEvents, onOpenEvents } = useNavigation();
  const target = link.getTarget();
  const openTarget = () => {
    // The button is disabled for an empty name, so the warning is left for names that match
    // nothing.
    if (project.hasExternalEventsNamed(target)) onOpenExternalEvents(target);
    else if (project.hasLayoutNamed(target)) onOpenEvents(target);
    else
      showWarningBox(
        t(
          'The specified external events do not exist in the game. Be sure that the name is correctly spelled or create them using the project manager.',
        ),
      );
  };
  return (
    <div id={`${idPrefix}-link`} className="link-container">
      <span className={clsx('link-title', disabled && 'disabled-text')}>
        {layout ? (
          <>
            {t('Include events from')}{' '}
            <EventFieldPart
              field={{
                type: 'externalEvents',
                get: () => link.getTarget(),
                set: (name) => link.setTarget(name),
              }}
            >
              <LinkTarget project={project} layout={layout} target={target} />
            </EventFieldPart>
          </>
        ) : (
          t("Links can't be used outside of a scene.")
        )}
      </span>
      <IconButton size="small" tooltip={msg('Open')} disabled={!target} onClick={openTarget}>
        <OpenInNewIcon fontSize="small" />
      </IconButton>
    </div>
  );
}
