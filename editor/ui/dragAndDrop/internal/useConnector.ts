import { cloneElement, type ReactElement, type Ref, type RefCallback, useCallback, useRef } from 'react';

export type ConnectableElement = ReactElement<{ ref?: Ref<HTMLElement>; [name: string]: unknown }>;

/** Wraps an element of the page, and gives it back. */
export type Connector = (element: ConnectableElement) => ConnectableElement;

function setRef(ref: Ref<HTMLElement> | undefined, node: HTMLElement | null) {
  if (typeof ref === 'function') ref(node);
  else if (ref) ref.current = node;
}

/** Tells the drag-and-drop machinery about the page element behind a React element, which keeps its own reference. */
export function useConnector(connect: (node: HTMLElement | null) => unknown): Connector {
  const ownRef = useRef<Ref<HTMLElement>>(undefined);
  const latestConnect = useRef(connect);
  latestConnect.current = connect;
  // Always the same function: another one would disconnect and connect again at every render.
  const onNode: RefCallback<HTMLElement> = useCallback((node) => {
    latestConnect.current(node);
    setRef(ownRef.current, node);
  }, []);
  return useCallback(
    (element) => {
      ownRef.current = element.props.ref;
      return cloneElement(element, { ref: onNode });
    },
    [onNode],
  );
}
