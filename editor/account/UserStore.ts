import type { Session } from '@editor/services/makeServiceClient';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { usePreferences } from '@foundation/preferences/usePreference';
import { Store } from '@foundation/Store';
import { mayPass } from '@foundation/services/WebApiError';
import { useContext } from 'react';
import { type AuthenticatedUser, AuthenticatedUserContext } from './AuthenticatedUserContext';

/** In milliseconds. They double with each attempt. */
const [firstRetryDelay, longestRetryDelay] = [1000, 60_000];

type WithErrors<State> = State & {
  /** Why fields couldn't be loaded. */
  loadErrors: Partial<Record<keyof State, unknown>>;
};

/**
 * What a screen loads for whoever is signed in. Nothing of one account is shown to the next: when the user changes, the
 * state starts over, and answers that arrive late are dropped.
 */
export class UserStore<State extends object> extends Store<WithErrors<State>> {
  private readonly running = new Map<keyof State, Promise<void>>();
  /** Fields that were changed since their latest load began. */
  private readonly changed = new Set<keyof State>();
  private readonly retries = new Map<keyof State, ReturnType<typeof setTimeout>>();
  private userId: string | undefined;

  constructor(
    private readonly user: AuthenticatedUser,
    unloaded: State,
  ) {
    const initialState = { ...unloaded, loadErrors: {} };
    super(initialState);
    this.userId = this.getSession()?.userId;
    user.store.subscribe(() => {
      const userId = this.getSession()?.userId;
      if (userId === this.userId) return;
      this.userId = userId;
      this.running.clear();
      for (const timer of this.retries.values()) clearTimeout(timer);
      this.update(initialState);
    });
  }

  getSession = (): Session | null => this.user.store.getState().session;

  /**
   * Loads a field, once for all who ask at the same time. Never rejects: the reason is in `loadErrors`. What was loaded
   * before stays, and nobody sees that it is outdated: so it is asked for again, until there is an answer.
   */
  load<Field extends keyof State>(
    field: Field,
    ask: (session: Session | null) => Promise<State[Field]>,
    retryDelay = firstRetryDelay,
  ): Promise<void> {
    const running = this.running.get(field);
    if (running) return running;
    clearTimeout(this.retries.get(field));
    const setError = (error: unknown) =>
      this.update(
        ({ loadErrors }) => ({ loadErrors: { ...loadErrors, [field]: error } }) as Partial<WithErrors<State>>,
      );
    if (this.getState().loadErrors[field]) setError(undefined);
    const isCurrent = () => this.running.get(field) === loading;
    const askForLatest = async (): Promise<State[Field]> => {
      this.changed.delete(field);
      const value = await ask(this.getSession());
      return isCurrent() && this.changed.has(field) ? askForLatest() : value;
    };
    const loading: Promise<void> = askForLatest().then(
      (value) => {
        if (!isCurrent()) return this.running.get(field);
        this.running.delete(field);
        this.update({ [field]: value } as unknown as Partial<WithErrors<State>>);
      },
      (error) => {
        if (!isCurrent()) return this.running.get(field);
        this.running.delete(field);
        console.error(`Error while loading ${String(field)}:`, error);
        setError(error);
        if (this.getState()[field] === null || !mayPass(error)) return;
        const retry = () => void this.load(field, ask, Math.min(2 * retryDelay, longestRetryDelay));
        this.retries.set(field, setTimeout(retry, retryDelay));
      },
    );
    this.running.set(field, loading);
    return loading;
  }

  /** Shows what the service has changed. Answers that may be from before that aren't taken for the present state. */
  change(change: (state: State) => Partial<State>): void {
    const changes = change(this.getState());
    for (const field of Object.keys(changes)) this.changed.add(field as keyof State);
    this.update(changes as Partial<WithErrors<State>>);
  }

  /** The same after something was changed: an answer from before that is dropped, and who waits for it gets this one. */
  reload<Field extends keyof State>(
    field: Field,
    ask: (session: Session | null) => Promise<State[Field]>,
  ): Promise<void> {
    this.running.delete(field);
    return this.load(field, ask);
  }
}

type Make<State> = (user: AuthenticatedUser, preferences: Preferences) => State;

/** The same state for all who ask. It is made for the first of them, and stays for as long as the page lives. */
export function makeOnceForUser<State>(make: Make<State>): Make<State> {
  const kept = new WeakMap<AuthenticatedUser, { state: State }>();
  return (user, preferences) => {
    let entry = kept.get(user);
    if (!entry) {
      entry = { state: make(user, preferences) };
      kept.set(user, entry);
    }
    return entry.state;
  };
}

/**
 * Makes a hook for state that outlives the screens which show it: `const useTeam = keepWithUser((user) => new Team(user))`.
 */
export function keepWithUser<State>(make: Make<State>): () => State {
  const get = makeOnceForUser(make);
  return () => get(useContext(AuthenticatedUserContext), usePreferences());
}
