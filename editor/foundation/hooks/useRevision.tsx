import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useInsertionEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useForceUpdate } from './useForceUpdate';
import { useLazyValue } from './useLazyValue';

interface Area {
  isShown: boolean;
  /** Updates that were called for while it was hidden. */
  missedUpdates: number;
}

const AreaContext = createContext<{ area: Area }>({ area: { isShown: true, missedUpdates: 0 } });

/**
 * While this is hidden, components inside that use `useRevision` aren't rendered for it. They catch up once, in the same
 * render that shows them again.
 */
export function RevisionsWhileShown({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  const area = useLazyValue((): Area => ({ isShown: true, missedUpdates: 0 }));
  const [seenUpdates, setSeenUpdates] = useState(0);
  if (isShown && seenUpdates !== area.missedUpdates) setSeenUpdates(area.missedUpdates);
  // A new value renders all components that use it.
  const value = useMemo(() => ({ area }), [area, seenUpdates]);
  // Before the effects of the content, which may call for updates.
  useInsertionEffect(() => {
    area.isShown = isShown;
  }, [area, isShown]);
  return <AreaContext value={value}>{children}</AreaContext>;
}

/**
 * For what is mutated in place, such as core library objects. Returns a number, as a dependency for memos, and a function
 * that changes it and renders the component again.
 */
export function useRevision(): [revision: number, update: () => void] {
  const { area } = useContext(AreaContext);
  const forceUpdate = useForceUpdate();
  // No state: when something else renders a hidden component, its memos must not hold what was deleted.
  const revision = useRef(0);
  const update = useCallback(() => {
    revision.current++;
    if (area.isShown) forceUpdate();
    else area.missedUpdates++;
  }, [area, forceUpdate]);
  return [revision.current, update];
}
