/*
 * Turns a list of function call items into rows, either bare or inside a foldable block, depending
 * on the mode.
 */
import type { Project } from '@core/library';
import { t } from '@foundation/i18n';
import type { FunctionCallItem } from './chatMessageItems';
import { FunctionCallRow } from './FunctionCallRow';

interface FunctionCallsGroupProps {
  items: readonly FunctionCallItem[];
  project: Project | null;
  isRequestStopped: boolean;
  /** An orchestrator's calls speak for themselves; others are an implementation that can be folded. */
  mode?: string;
}

export function FunctionCallsGroup({ items, project, isRequestStopped, mode }: FunctionCallsGroupProps) {
  // Without this, an empty list would still show a heading with nothing to unfold.
  if (items.length === 0) return null;
  const rows = items.map((item) => (
    <FunctionCallRow key={item.key} project={project} item={item} isRequestStopped={isRequestStopped} />
  ));
  if (mode === 'orchestrator') return rows;
  // The open attribute has the same value in every render, so React doesn't touch it again and a
  // block the user has folded stays folded.
  return (
    <details open>
      <summary style={{ cursor: 'pointer' }}>{t('Implementation')}</summary>
      <div style={{ paddingLeft: 14 }}>{rows}</div>
    </details>
  );
}
