import { useEffect, useState } from 'react';
import { useDragDropManager } from 'react-dnd';

/** Whether something is being dragged in this window: anything, or an item of the given type. */
export function useIsDragging(type?: string): boolean {
  const monitor = useDragDropManager().getMonitor();
  const [isDragging, setIsDragging] = useState(false);
  useEffect(() => {
    const read = () =>
      setIsDragging(monitor.isDragging() && (type === undefined || monitor.getItemType() === type));
    read();
    return monitor.subscribeToStateChange(read);
  }, [monitor, type]);
  return isDragging;
}
