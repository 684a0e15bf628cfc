/*
 * Lists how many objects of the core library's tracked classes are alive and dead, with a total
 * for both. The counters live outside React, so nothing tells the component when they change: a
 * timer forces a render each second, and each render reads all of them anew.
 */
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useInterval } from '@foundation/hooks/useInterval';
import { t } from '@foundation/i18n';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Table } from '@ui/lists/Table';
import { Text } from '@ui/text/Text';

/**
 * The names are passed to the registry as they stand. A class that isn't listed here is missing
 * from the table and from the totals.
 */
const memoryTrackedClassNames = [
  'Project',
  'Layout',
  'vnObject',
  'Behavior',
  'BehaviorsSharedData',
  'EffectsContainer',
  'InitialInstancesContainer',
  'LayersContainer',
  'ExternalEventsFolderOrExternalEvents',
  'ExternalLayoutFolderOrExternalLayout',
  'LayoutFolderOrLayout',
  'ObjectFolderOrObject',
  'ObjectGroupsContainer',
  'ObjectsContainer',
  'TestFolderOrTest',
  'VariablesContainer',
  'BaseEvent',
];

export function MemoryTrackerRegistryDialog({ onClose }: { onClose(): void }) {
  useInterval(useForceUpdate(), 1000);
  // Must not be memoized, or the forced renders would show old counts.
  const rows = memoryTrackedClassNames.map((name): [string, number, number] => [
    name,
    vn.MemoryTrackedRegistry.getAliveCountForClass(name),
    vn.MemoryTrackedRegistry.getDeadCountForClass(name),
  ]);
  // Column 0 holds the name, so only 1 (alive) and 2 (dead) can be summed. Rows with 1, 0 and 3, 2
  // give totals of 4 and 2.
  const getTotal = (column: 1 | 2) => <b>{rows.reduce((sum, row) => sum + row[column], 0)}</b>;
  return (
    <Dialog
      open
      title={t('Memory Tracker Registry')}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[<DialogPrimaryButton key="close" primary label={t('Close')} onClick={onClose} />]}
    >
      <Text>{t('The tracked objects of the core library. The counts refresh every second.')}</Text>
      <Table
        columns={[t('Class'), t('Alive'), t('Dead')]}
        columnWidths={['60%']}
        rows={[...rows, [<b key="total">{t('Total')}</b>, getTotal(1), getTotal(2)]]}
      />
    </Dialog>
  );
}
