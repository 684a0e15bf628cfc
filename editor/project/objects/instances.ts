/** Finds instances among those placed in a scene, an external layout or a custom object. */
import type { InitialInstance, InitialInstancesContainer } from '@core/library';

/**
 * Collects the accepted instances in the order in which the container visits them.
 */
function findInstances(
  container: InitialInstancesContainer,
  isWanted: (instance: InitialInstance) => boolean,
): InitialInstance[] {
  const found: InitialInstance[] = [];
  // Spares creating a visitor when there is nothing to visit.
  if (container.getInstancesCount() === 0) return found;
  const visitor = new vn.InitialInstanceJSFunctor();
  // The library hands over a bare address, which has to be wrapped before its methods can be
  // called.
  visitor.invoke = (address) => {
    const instance = vn.wrapPointer(address, vn.InitialInstance);
    if (isWanted(instance)) found.push(instance);
  };
  container.iterateOverInstances(visitor);
  // The visitor lives in the library's own memory, which JavaScript doesn't collect, so it is
  // freed once the iteration is over.
  visitor.delete();
  return found;
}

export const getInstancesOfObject = (
  container: InitialInstancesContainer,
  objectName: string,
): InitialInstance[] => findInstances(container, (instance) => instance.getObjectName() === objectName);

export const getInstancesInLayer = (
  container: InitialInstancesContainer,
  layerName: string,
): InitialInstance[] => findInstances(container, (instance) => instance.getLayer() === layerName);

/**
 * Walks through all instances on each call, so keep the result rather than asking repeatedly.
 */
export const getInstanceCountOfObject = (container: InitialInstancesContainer, objectName: string): number =>
  getInstancesOfObject(container, objectName).length;
