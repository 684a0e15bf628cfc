/*
 * Holds what a user types into the request for teaching resources and sends it to the user
 * service. Views read the store and call change, reset and send. A valid send moves the status
 * from 'fill' through 'sending' to 'success' or 'error' and leaves the typed text alone, so a
 * failed try can be repeated without typing again.
 */
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { keepWithUser, UserStore } from '@editor/account/UserStore';
import { userApi } from '@editor/services/user';
import { t } from '@foundation/i18n';

export interface EducationFormFields {
  firstName: string;
  lastName: string;
  email: string;
}

interface EducationFormState {
  /** What the user has typed. The rest is empty, or known from the profile. */
  typed: Partial<EducationFormFields>;
  status: 'fill' | 'sending' | 'success' | 'error';
  error: string | null;
}

const unsent: EducationFormState = { typed: {}, status: 'fill', error: null };

/** The request for teaching resources. What was typed survives a change of the tab, and nobody else sees it. */
class EducationForm {
  readonly store: UserStore<EducationFormState>;

  constructor(private readonly user: AuthenticatedUser) {
    this.store = new UserStore<EducationFormState>(user, unsent);
  }

  change = (changes: Partial<EducationFormFields>): void =>
    this.store.update(({ typed }) => ({ typed: { ...typed, ...changes }, error: null }));

  reset = (): void => this.store.update(unsent);

  send = async (): Promise<void> => {
    const session = this.store.getSession();
    const { typed, status } = this.store.getState();
    // A second call while a request is under way is dropped, so a double click sends one request.
    if (!session || status === 'sending') return;
    // The profile's address stands in only while the email is undefined. One that the user has
    // cleared stays empty and is refused below.
    const { firstName = '', lastName = '', email = this.user.store.getState().profile?.email ?? '' } = typed;
    if (!firstName.trim() || !lastName.trim() || !email.trim()) {
      this.store.update({ error: t('Please fill out every field.') });
      return;
    }
    this.store.update({ status: 'sending', error: null });
    // The outcome is dropped when another account, or none, is signed in by the time the answer
    // comes.
    const finish = (newStatus: EducationFormState['status']) => {
      if (this.store.getSession()?.userId === session.userId) this.store.update({ status: newStatus });
    };
    try {
      await userApi('POST /action/register-user-interest', {
        session,
        body: {
          firstName: firstName.trim(),
          lastName: lastName.trim(),
          email: email.trim(),
          interestKind: 'education',
        },
      });
      finish('success');
    } catch (error) {
      console.error('Error while sending education form data:', error);
      finish('error');
    }
  };
}

export const useEducationForm = keepWithUser((user) => new EducationForm(user));
