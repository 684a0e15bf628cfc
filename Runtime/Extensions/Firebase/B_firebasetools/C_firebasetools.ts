import { evtTools, type Variable } from '@runtime/engine';

/** The functions of the services, by their names. Each service adds its own. */
export const firebaseTools: Record<string, object> = {};
evtTools['firebaseTools'] = firebaseTools;

/** Does something that takes time, and writes its outcome into the variable. */
export async function tellFirebaseState(state: Variable, work: () => Promise<unknown>): Promise<void> {
  try {
    await work();
    state.setString('ok');
  } catch (error) {
    // The reason matters to developers only.
    console.warn(`Firebase: ${error instanceof Error ? error.message : error}`);
    state.setString('error');
  }
}
