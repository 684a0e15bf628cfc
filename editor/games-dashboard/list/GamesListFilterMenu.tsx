/*
 * Renders the button that picks which projects the dashboard list shows and in which order, with a
 * menu of two radio groups. It holds no state of its own: the checked entries come from the filter
 * and order passed in, and a click only reports the chosen value to the parent. The parent has to
 * pass that value back before the label and the checks change.
 */
import { t } from '@foundation/i18n';
import Button from '@mui/material/Button';
import { ExpandedIcon, FilterIcon } from '@ui/icons/icons';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { GamesListFilter, GamesListOrder } from './dashboardItems';

interface GamesListFilterMenuProps {
  filter: GamesListFilter;
  onFilterChange(filter: GamesListFilter): void;
  orderBy: GamesListOrder;
  onOrderByChange(order: GamesListOrder): void;
}

export function GamesListFilterMenu(props: GamesListFilterMenuProps) {
  const { filter, orderBy } = props;
  const isShowingDeleted = filter === 'deleted';
  const makeFilterEntry = (value: GamesListFilter, label: string): MenuItemTemplate => ({
    label,
    type: 'radio',
    checked: filter === value,
    click: () => props.onFilterChange(value),
  });
  // Choosing an order doesn't touch the filter, and choosing a filter doesn't reset the order.
  // With 'totalSessions' chosen before switching to deleted projects, that entry stays checked but
  // greyed out, and it applies again once active projects are back.
  const makeOrderEntry = (value: GamesListOrder, label: string): MenuItemTemplate => ({
    label,
    type: 'radio',
    checked: orderBy === value,
    // The latest deletion always comes first.
    enabled: !isShowingDeleted || value === 'lastModifiedAt',
    click: () => props.onOrderByChange(value),
  });
  return (
    <ElementWithContextMenu
      element={
        <Button
          size="small"
          color="inherit"
          variant="outlined"
          startIcon={<FilterIcon fontSize="small" />}
          endIcon={<ExpandedIcon fontSize="small" />}
          style={{ flexShrink: 0, height: 30 }}
        >
          {isShowingDeleted ? t('Deleted projects') : t('Active projects')}
        </Button>
      }
      buildMenuTemplate={() => [
        { label: t('Show:'), enabled: false },
        makeFilterEntry('active', t('Active projects')),
        makeFilterEntry('deleted', t('Deleted')),
        { label: t('Order:'), enabled: false },
        makeOrderEntry('lastModifiedAt', t('Last modified')),
        makeOrderEntry('totalSessions', t('Most sessions (all time)')),
        makeOrderEntry('weeklySessions', t('Most sessions (past 7 days)')),
      ]}
    />
  );
}
