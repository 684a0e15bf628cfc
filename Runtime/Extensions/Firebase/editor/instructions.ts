import { choice, number, type Parameter, type Parameters, text, yesNo } from '@core/tables/parameters';
import type { Action, Condition, Entry, Section } from '@core/tables/sections';

export const icon = 'JsPlatform/Extensions/firebase.png';

/** A service of Firebase, with the scripts that its instructions need, in their order. */
interface Service {
  readonly includeFiles: readonly string[];
  readonly sections: readonly Section[];
}

const sdkBase = 'A_firebasejs/A_firebase-base';
const toolsBase = 'B_firebasetools/C_firebasetools';
const analytics = [
  sdkBase,
  'A_firebasejs/B_firebase-analytics',
  toolsBase,
  'B_firebasetools/D_analyticstools',
];
const remoteConfig = [
  sdkBase,
  'A_firebasejs/B_firebase-remote-config',
  toolsBase,
  'B_firebasetools/D_remoteconfigtools',
];
const authentication = [sdkBase, 'A_firebasejs/B_firebase-auth', toolsBase, 'B_firebasetools/D_authtools'];

const state: Parameter = {
  type: 'scenevar',
  label: 'Callback variable with state (ok or error)',
  isOptional: true,
};
const sendsMail: Parameter = {
  ...yesNo('Send a verification email before doing the change?', 'true'),
  isOptional: false,
};

/** `firebase.…` is the SDK itself, all else is in the tools. */
const entry = (name: string, help: string, call: string, parameters?: Parameters): Entry => ({
  name,
  help,
  parameters,
  call: call.startsWith('firebase.') ? call : `vnrt.evtTools.firebaseTools.${call}`,
});
const section = (group: string, content: Partial<Section>): Section => ({
  group,
  icon,
  smallIcon: icon,
  context: 'none',
  ...content,
});
const doing = (sentence: string, of: Entry, more?: Partial<Action>): Action => ({ ...of, sentence, ...more });
const checking = (sentence: string, of: Entry): Condition => ({ ...of, sentence });

const account = { email: text('Email'), password: text('Password'), state };
const setting = { setting: text('Setting Name') };
const management = 'auth.userManagement';
const ofUser = (name: string, help: string, call: string) => entry(name, help, `${management}.${call}`);
const sensitive = 'This action is dangerous so it requires reauthentication.\n';

export const services: readonly Service[] = [
  {
    includeFiles: analytics,
    sections: [
      section('Analytics', {
        actions: {
          AnalyticsEnable: doing(
            'Enable analytics',
            entry('Enable analytics', 'Enables Analytics for that project.', 'firebase.analytics'),
          ),
          AnalyticsLog: doing(
            'Trigger Event {event} with argument {data}',
            entry(
              'Log an Event',
              'Triggers an Event/Conversion for the current user on the Analytics.Can also pass additional data to the Analytics',
              'analytics.log',
              { event: text('Event Name'), data: text('Additional Data') },
            ),
          ),
          AnalyticsSetUID: doing(
            "Set current user's ID to {id}",
            entry(
              'User UID',
              "Changes the current user's analytics identifier. This is what let Analytics differentiate user, so it should always be unique for each user. For advanced usage only.",
              'analytics.setUserID',
              { id: text('New Unique ID') },
            ),
            { isAdvanced: true },
          ),
          AnalyticsSetProperty: doing(
            'Set property {property} of the current user to {data}',
            entry(
              "Set a user's property",
              "Sets an user's properties.Can be used to classify user in Analytics.",
              'analytics.setProperty',
              { property: text('Property Name'), data: text('Property Data') },
            ),
            { isAdvanced: true },
          ),
        },
      }),
    ],
  },
  {
    includeFiles: remoteConfig,
    sections: [
      section('Remote Config', {
        texts: {
          GetRemoteConfigString: entry(
            'Get Remote setting as String',
            'Get a setting from Firebase Remote Config as a string.',
            'firebase.remoteConfig().getString',
            setting,
          ),
        },
        numbers: {
          GetRemoteConfigNumber: entry(
            'Get Remote setting as Number',
            'Get a setting from Firebase Remote Config as Number.',
            'firebase.remoteConfig().getNumber',
            setting,
          ),
        },
        actions: {
          SetRemoteConfigAutoUpdateInterval: doing(
            'Set Remote Config Auto Update Interval to {interval}',
            entry(
              'Set Remote Config Auto Update Interval',
              'Sets Remote Config Auto Update Interval.',
              'remoteConfig.setAutoUpdateInterval',
              { interval: number('Update Interval in ms') },
            ),
          ),
          SetRemoteConfigDefaultConfig: doing(
            'Set default config to {defaults}',
            entry(
              'Set the default configuration',
              'As the Remote Config is stored online, you need to set default values or the Remote Config expressions to return while there is no internet or the config is still loading.',
              'remoteConfig.setDefaultConfig',
              { defaults: { type: 'scenevar', label: 'Structure with defaults' } },
            ),
          ),
        },
      }),
    ],
  },
  {
    includeFiles: remoteConfig.slice(0, 2),
    sections: [
      section('Remote Config', {
        actions: {
          ForceReloadRemoteConfig: doing(
            'Synchronize Remote Config',
            entry(
              'Force sync the configuration',
              'Use this to sync the Remote Config with the client at any time.',
              'firebase.remoteConfig().fetchAndActivate',
            ),
          ),
        },
      }),
    ],
  },
  {
    includeFiles: authentication,
    sections: [
      section('Authentication', {
        actions: {
          CreateBasicAccount: doing(
            'Create account with email {email} and password {password} (store result in {state})',
            entry(
              'Create account with email',
              'Create an account with email and password as credentials.',
              'auth.createAccountWithEmail',
              account,
            ),
          ),
          BasicAccountSignIn: doing(
            'Connect to account with email {email} and password {password} (store result in {state})',
            entry(
              'Sign into an account with email',
              'Sign into an account with email and password as credentials. ',
              'auth.signInWithEmail',
              account,
            ),
          ),
          Logout: doing(
            'Log out from the account',
            entry('Log out of the account', 'Logs out of the current account. ', 'firebase.auth().signOut'),
          ),
          ProviderAccountSignIn: doing(
            'Connect to account via provider {provider} (store result in {state})',
            entry(
              'Sign into an account via an external provider',
              'Signs into an account using an external provider\'s system. The available providers are: "google", "facebook", "github" and "twitter".\nProvider authentication only works in the browser! Not on previews or pc/mobile exports.',
              'auth.signInWithProvider',
              { provider: choice('Provider', ['google', 'facebook', 'github', 'twitter']), state },
            ),
          ),
          AnonymousSignIn: doing(
            'Authenticate anonymously (store result in {state})',
            entry(
              'Sign In as an anonymous guest',
              'Sign into a temporary anonymous account.',
              'auth.anonymSignIn',
              { state },
            ),
          ),
        },
        conditions: {
          IsSignedIn: checking(
            'Check for authentication',
            entry(
              'Is the user signed in?',
              'Checks if the user is signed in. \nYou should always use this before actions requiring authentications.',
              'auth.isAuthenticated',
            ),
          ),
        },
        texts: {
          GetAuthToken: entry(
            'User authentication token',
            'Get the user authentication token. The token is the proof of authentication.',
            'auth.token',
            setting,
          ),
        },
      }),
      section('Authentication ❯ User Management', {
        conditions: {
          IsEmailVerified: checking(
            'The email of the user is verified',
            ofUser(
              'Is the user email address verified',
              'Checks if the email address of the user got verified.',
              'isEmailVerified',
            ),
          ),
        },
        texts: {
          GetUserEmail: ofUser('User email address', 'Return the user email address.', 'getEmail'),
          GetAccountCreationTime: ofUser(
            'Accounts creation time',
            'Return the accounts creation time.',
            'getCreationTime',
          ),
          GetLastLoginTime: ofUser(
            'User last login time',
            'Return the user last login time.',
            'getLastLoginTime',
          ),
          GetUserDisplayName: ofUser('User display name', 'Return the user display name.', 'getDisplayName'),
          GetPhoneNumber: ofUser('User phone number', 'Return the user phone number.', 'getPhoneNumber'),
          GetUserUID: ofUser(
            'User UID',
            'Return the user Unique IDentifier. Use that to link data to an user instead of the name or email.',
            'getUID',
          ),
          GetTenantID: ofUser(
            'User tenant ID',
            'Return the user tenant ID. For advanced usage only.',
            'getTenantID',
          ),
          GetRefreshToken: ofUser(
            'User refresh token',
            'Return the user refresh token. For advanced usage only.',
            'getRefreshToken',
          ),
          GetPhotoURL: ofUser(
            'Profile picture URL',
            'Gets an URL to the user profile picture.',
            'getPhotoURL',
          ),
        },
        actions: {
          SendEmailVerification: doing(
            'Send a verification email',
            ofUser(
              'Send a verification email',
              'Send a link per email to verify the user email.',
              'sendVerificationEmail',
            ),
          ),
          SetDisplayName: doing(
            "Set the user's display name to {name}",
            entry('Display name', 'Sets the user display name.', `${management}.setDisplayName`, {
              name: text('New display name'),
            }),
          ),
          SetPhotoURL: doing(
            "Change the user's profile picture URL to {url}",
            entry(
              'Profile picture',
              'Change the user profile picture URL to a new one.',
              `${management}.setPhotoURL`,
              { url: text('New profile picture URL') },
            ),
          ),
        },
      }),
      section('Authentication ❯ User Management ❯ Advanced', {
        actions: {
          ChangeEmail: doing(
            "Change the user's email to {newEmail} and store result in {state} (send verification email: {sendsMail})",
            entry(
              'User email',
              `${sensitive}Changes the user's email address.`,
              `${management}.dangerous.changeEmail`,
              {
                email: text('Old email'),
                password: text('Password'),
                newEmail: text('New email'),
                sendsMail,
                state,
              },
            ),
          ),
          ChangeEmailProvider: doing(
            "Change the user's email to {newEmail} and store result in {state} (send verification email: {sendsMail})",
            entry(
              'User email (Provider)',
              `${sensitive}Changes the user's email address.\nThis is the same as Change the user email but reauthenticates via an external provider.`,
              `${management}.dangerous.changeEmailProvider`,
              { newEmail: text('New email'), sendsMail, state },
            ),
          ),
          ChangePassword: doing(
            'Change the user password to {newPassword} and store result in {state} (send verification email: {sendsMail})',
            entry(
              'User password',
              `${sensitive}Changes the user password.`,
              `${management}.dangerous.changePassword`,
              {
                email: text('Email'),
                password: text('Old password'),
                newPassword: text('New password'),
                sendsMail,
                state,
              },
            ),
          ),
        },
      }),
    ],
  },
  {
    includeFiles: authentication.slice(0, 3),
    sections: [
      section('Authentication ❯ User Management', {
        actions: {
          SendPasswordResetEmail: doing(
            'Send a password reset email',
            entry(
              'Send a password reset email',
              'Send a password reset link per email.',
              'firebase.auth().sendPasswordResetEmail',
              { email: text('Email of the user whose password must be reset') },
            ),
          ),
        },
      }),
    ],
  },
];
