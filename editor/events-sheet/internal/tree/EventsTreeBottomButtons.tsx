/*
 * Offers the ways to append an event to the end of the sheet's root list: a button with a menu of
 * event types on secondary click, a button that opens the same menu, and a placeholder with an
 * action of its own when there are no events. They share `append`, so they differ only in the type
 * they pass. A sheet that has events gets a tutorial hint in place of the placeholder.
 */
import { eventTypes } from '@core/tables/eventTypes';
import { t } from '@foundation/i18n';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { TutorialHints } from '@ui/status/TutorialHints';
import { useScreenType } from '@ui/window/useScreenType';
import { memo } from 'react';
import { listAllEventTypes } from '../model/listAllEventTypes';
import { useSheet } from '../model/useSheet';
import { addNewEvent, endOf } from '../operations/events';

/** The tutorial that explains what events are. */
const introductionId = 'the-events';

/**
 * Because of `memo`, a parent that renders again with the same `isEmpty` does not render this
 * again; changes reported by the hooks inside still do.
 */
export const EventsTreeBottomButtons = memo(function EventsTreeBottomButtons({
  isEmpty,
}: {
  isEmpty: boolean;
}) {
  const sheet = useSheet();
  const isTouch = useScreenType() === 'touch';
  // `endOf` runs on the click and not while rendering, so the event goes after those that were
  // added since the last render.
  const append = (type: string) => addNewEvent(sheet, type, endOf(sheet.events));
  // Passed on as a function, so rendering the buttons does not build the list of types.
  const buildMenuTemplate = () =>
    listAllEventTypes().map(({ type, fullName }) => ({ label: fullName, click: () => append(type) }));
  return (
    <>
      <div className="bottom-buttons">
        <ElementWithContextMenu
          openMenuWithSecondaryClick
          buildMenuTemplate={buildMenuTemplate}
          element={
            <button
              type="button"
              className="add-link"
              title={isTouch ? t('Long press for more events') : t('Right-click for more events')}
              onClick={() => append(eventTypes.standard)}
            >
              + {t('Add a new event')}
            </button>
          }
        />
        <ElementWithContextMenu
          buildMenuTemplate={buildMenuTemplate}
          element={
            <button type="button" className="add-link">
              + {t('Add...')}
            </button>
          }
        />
      </div>
      {isEmpty ? (
        <div className="empty-state">
          <EmptyStatePlaceholder
            title={t('Add your first event')}
            description={t('Events define the rules of a game.')}
            actionLabel={t('Add an event')}
            actionButtonId="add-event-button"
            onAction={() => append(eventTypes.standard)}
            helpPagePath="/events"
            tutorialId={introductionId}
          />
        </div>
      ) : (
        <div className="tutorial-hints">
          <TutorialHints tutorialIds={[introductionId]} />
        </div>
      )}
    </>
  );
});
