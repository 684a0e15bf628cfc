import firebase from '@firebase/app-compat';
import { evtTools, type Variable } from '@runtime/engine';

/** The functions of the services, by their names. Each service adds its own. */
export const firebaseTools: Record<string, object> = {};
evtTools['firebaseTools'] = firebaseTools;

/** Does something that takes time, and writes its outcome into the variable. */
export async function tellFirebaseState(state: Variable, work: () => Promise<unknown>): Promise<void> {
  try {
    if (firebase.apps.length === 0) throw new Error("the project's properties have no configuration for it");
    await work();
    state.setString('ok');
  } catch (error) {
    // Not an error of the game: its events handle the state. The reason matters to developers only.
    console.log(`Firebase: ${error instanceof Error ? error.message : error}`);
    state.setString('error');
  }
}
