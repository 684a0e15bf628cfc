import { cloneElement, type ReactElement, type Ref, type RefCallback, useCallback, useRef } from 'react';

export type ConnectableElement = ReactElement<{ ref?: Ref<HTMLElement>; [name: string]: unknown }>;

/** Connects a DOM element and returns it. */
export type Connector = (element: ConnectableElement) => ConnectableElement;

function setRef(ref: Ref<HTMLElement> | undefined, node: HTMLElement | null) {
  if (typeof ref === 'function') ref(node);
  else if (ref) ref.current = node;
}

/** Connects the DOM node of a React element to react-dnd, preserving the element's own ref. */
export function useConnector(connect: (node: HTMLElement | null) => unknown): Connector {
  const ownRef = useRef<Ref<HTMLElement>>(undefined);
  const latestConnect = useRef(connect);
  latestConnect.current = connect;
  // A stable function: a new one would disconnect and reconnect at every render.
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
