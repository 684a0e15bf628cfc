/*
 * Holds the settings of the profile's link fields and the follows that earn credits, as data for
 * the components that draw them. A field's check returns a message or null, and the components
 * show the message under the field. `makeFollow` builds the follows, which turn a code of the
 * service into a message and choose the text about the reward. The `name` of a follow leads back
 * to its entry in `communityLinkFields`. The tables are built once, when the module loads.
 */
import type { CommunityLinks, FollowCheck, UserAccount } from '@editor/services/user';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import type { IconProps } from '@ui/icons/outlineIcon';
import { outlineIcon } from '@ui/icons/outlineIcon';
import {
  Camera,
  Cloud,
  Ghost,
  GitBranch,
  Globe,
  MessageCircle,
  MessagesSquare,
  Music,
  Users,
  Video,
} from 'lucide-react';
import type { ComponentType } from 'react';

/**
 * Null means that the value is fine. The message is a descriptor, which the component translates
 * when it renders.
 */
type GetFormattingError = (value: string) => MessageDescriptor | null;

/** A field of the profile for free text. */
interface ProfileField {
  maxLength: number;
  /** An empty value is fine. */
  getFormattingError?: GetFormattingError;
}

interface CommunityLinkField extends ProfileField {
  Icon: ComponentType<IconProps>;
  /** The network's address up to the name of the user. */
  prefix?: string;
}

/**
 * The GitHub name is added by hand because it is stored on the profile itself and not among the
 * community links.
 */
export type CommunityLinkName = keyof CommunityLinks | 'githubUsername';

const isHttpsUrl: GetFormattingError = (value) =>
  !value || /^https:\/\/\S+$/.test(value) ? null : msg('Please enter a valid URL, starting with https://');
/**
 * At least one more character has to follow 'discord', so the bare beginning that the message
 * quotes fails.
 */
const isDiscordUrl: GetFormattingError = (value) =>
  !value || /^https:\/\/discord\S+$/.test(value)
    ? null
    : msg('Please enter a valid URL, starting with https://discord');
const hasNoAt: GetFormattingError = (value) =>
  value.startsWith('@') ? msg("You don't need to add the @ in your username") : null;

const GlobeIcon = outlineIcon(Globe);

/** In the order in which they are shown. */
export const communityLinkFields: Record<CommunityLinkName, CommunityLinkField> = {
  githubUsername: { Icon: outlineIcon(GitBranch), prefix: 'github.com/', maxLength: 39 },
  twitterUsername: { Icon: outlineIcon(MessageCircle), prefix: 'twitter.com/', maxLength: 15 },
  youtubeUsername: { Icon: outlineIcon(Video), prefix: 'youtube.com/@', maxLength: 100 },
  tiktokUsername: {
    Icon: outlineIcon(Music),
    prefix: 'tiktok.com/@',
    maxLength: 30,
    getFormattingError: hasNoAt,
  },
  personalWebsiteLink: { Icon: GlobeIcon, maxLength: 150, getFormattingError: isHttpsUrl },
  personalWebsite2Link: { Icon: GlobeIcon, maxLength: 150, getFormattingError: isHttpsUrl },
  facebookUsername: { Icon: outlineIcon(Users), prefix: 'facebook.com/', maxLength: 50 },
  blueskyUsername: { Icon: outlineIcon(Cloud), prefix: 'bsky.app/profile/', maxLength: 50 },
  instagramUsername: { Icon: outlineIcon(Camera), prefix: 'instagram.com/', maxLength: 30 },
  redditUsername: { Icon: outlineIcon(MessagesSquare), prefix: 'reddit.com/user/', maxLength: 20 },
  snapchatUsername: { Icon: outlineIcon(Ghost), prefix: 'snapchat.com/add/', maxLength: 15 },
  discordServerLink: { Icon: outlineIcon(MessageCircle), maxLength: 150, getFormattingError: isDiscordUrl },
};

/**
 * Object.keys keeps the order in which the entries are written, so moving an entry in the table
 * moves it here. The cast is needed because Object.keys is typed as plain strings.
 */
export const communityLinkNames = Object.keys(communityLinkFields) as CommunityLinkName[];
export const donateLinkField: ProfileField = { maxLength: 150, getFormattingError: isHttpsUrl };
export const discordUsernameField: ProfileField = { maxLength: 32 };

/** Socials aren't shown to the students of a classroom. */
export const areSocialsHidden = (
  limits: { capabilities: { classrooms?: { hideSocials: boolean } } } | null,
): boolean => !!limits?.capabilities.classrooms?.hideSocials;

/**
 * Missing links and a missing name both give an empty text, so a controlled field gets a string in
 * either case.
 */
export const readCommunityLink = (profile: UserAccount, name: CommunityLinkName): string =>
  (name === 'githubUsername' ? profile.githubUsername : profile.communityLinks?.[name]) ?? '';

/** The accounts of the maker that users can follow, for a badge and credits. */
export interface CommunityFollow {
  /** The codes of the service begin with it. */
  achievementId: 'github-star' | 'twitter-follow' | 'youtube-subscription' | 'tiktok-follow';
  /** The maker's page there. Empty where a build has none. */
  url: string;
  /**
   * The field that takes the user's name on this network. Extract keeps only names that are in
   * `CommunityLinkName`, so each one can be looked up in `communityLinkFields`.
   */
  name: Extract<
    CommunityLinkName,
    'githubUsername' | 'twitterUsername' | 'youtubeUsername' | 'tiktokUsername'
  >;
  /**
   * Null for a code of another achievement or with an unknown result. The caller has to handle it.
   */
  getMessageFromUpdate(
    code: FollowCheck['code'],
  ): { title: MessageDescriptor; message: MessageDescriptor } | null;
  /** In Markdown. */
  getRewardMessage(isOwned: boolean, rewardValueInCredits: string): MessageDescriptor;
}

interface FollowTexts {
  thanks: MessageDescriptor;
  /** By the end of the code. */
  refusals: Record<string, { title: MessageDescriptor; message: MessageDescriptor }>;
  /**
   * Replaces the invitation once the user has the badge.
   */
  owned: MessageDescriptor;
  /** With the marks `url` and `rewardValueInCredits`. */
  invitation: string;
  url: string;
}

/**
 * The two functions close over the texts, so the follows differ only in their data.
 */
const makeFollow = (
  achievementId: CommunityFollow['achievementId'],
  name: CommunityFollow['name'],
  { thanks, refusals, owned, invitation, url }: FollowTexts,
): CommunityFollow => ({
  achievementId,
  name,
  url,
  getMessageFromUpdate(code) {
    // 'github-star/badge-given' gives the subject 'github-star' and the result 'badge-given'. A
    // code without a slash gets an empty result, which none of the refusals below has as a key, so
    // it ends as null.
    const [subject, result = ''] = code.split('/');
    if (subject !== achievementId) return null;
    // Claiming again is no error: a badge that was given before gets the same thanks.
    if (result === 'badge-given' || result === 'badge-already-given')
      return { title: msg("You're awesome!"), message: thanks };
    // Looks at own keys only, so a result such as 'constructor' doesn't find something inherited
    // from Object.
    return Object.hasOwn(refusals, result) ? refusals[result]! : null;
  },
  // The invitation stays a plain string until here because the reward is known only when the field
  // renders. The page's address goes into its Markdown link.
  getRewardMessage: (isOwned, rewardValueInCredits) =>
    isOwned ? owned : msg(invitation, { url, rewardValueInCredits }),
});

/**
 * Read while the module loads, so a later change of the configuration doesn't reach the follows.
 * The repository's address is also cut to its last two parts below: 'host/a/b' becomes 'a/b'.
 */
const { communityUrls } = ProductConfig;
/**
 * Shared by the follows of accounts and channels; the repository has its own thanks.
 */
const thanks = msg('Thanks for following Varnoth. We added credits to your account as a thank you gift.');
const owned = msg('Thank you for supporting Varnoth. Credits were added to your account as a thank you.');
/**
 * The keys are the part of the code after the slash. Twitter and TikTok share these, while the
 * other two follows word their refusals themselves.
 */
const followRefusals: FollowTexts['refusals'] = {
  'account-not-followed': {
    title: msg('We could not check your follow'),
    message: msg('Make sure you follow the Varnoth account and try again.'),
  },
  'user-not-found': {
    title: msg('We could not find your user'),
    message: msg('Make sure your username is correct, follow the Varnoth account and try again.'),
  },
};
/** The owner and the name of the repository. */
const repository = communityUrls.repository.split('/').slice(-2).join('/') || 'Varnoth';

/**
 * EarnBadges shows the follows in this order. Each `achievementId` may occur only once, since it
 * serves there as the React key and is compared with the user's badges.
 */
export const communityFollows: CommunityFollow[] = [
  makeFollow('github-star', 'githubUsername', {
    thanks: msg(
      'Thanks for starring Varnoth repository. We added credits to your account as a thank you gift.',
    ),
    refusals: {
      'repository-not-starred': {
        title: msg('We could not find your GitHub star'),
        message: msg(
          'Make sure you star the repository called {repository} with your GitHub user and try again.',
          { repository },
        ),
      },
      'user-not-found': {
        title: msg('We could not find your GitHub user and star'),
        message: msg(
          'Make sure you create your GitHub account, star the repository called {repository}, enter your username here and try again.',
          { repository },
        ),
      },
    },
    owned: msg(
      'Thank you for supporting the Varnoth open-source community. Credits were added to your account as a thank you.',
    ),
    invitation:
      '[Star the Varnoth repository]({url}) and add your GitHub username here to get {rewardValueInCredits} free credits as a thank you!',
    url: communityUrls.repository,
  }),
  makeFollow('twitter-follow', 'twitterUsername', {
    thanks,
    refusals: followRefusals,
    owned,
    invitation:
      '[Follow Varnoth]({url}) and enter your Twitter username here to get {rewardValueInCredits} free credits as a thank you!',
    url: communityUrls.twitter,
  }),
  makeFollow('youtube-subscription', 'youtubeUsername', {
    thanks,
    refusals: {
      'channel-not-subscribed': {
        title: msg('We could not check your subscription'),
        message: msg('Make sure you subscribed to the Varnoth channel and try again.'),
      },
      'user-not-found': {
        title: msg('We could not find your user'),
        message: msg('Make sure your username is correct, subscribe to the Varnoth channel and try again.'),
      },
    },
    owned,
    invitation:
      '[Subscribe to Varnoth]({url}) and enter your YouTube username here to get {rewardValueInCredits} free credits as a thank you!',
    url: communityUrls.youtube,
  }),
  makeFollow('tiktok-follow', 'tiktokUsername', {
    thanks,
    refusals: followRefusals,
    owned,
    invitation:
      '[Follow Varnoth]({url}) and enter your TikTok username here to get {rewardValueInCredits} free credits as a thank you!',
    url: communityUrls.tiktok,
  }),
];

/** How many credits an achievement gives, as a text. */
export const getRewardText = (
  achievements: { id: string; rewardValueInCredits?: number }[] | null,
  achievementId: string,
): string => String(achievements?.find(({ id }) => id === achievementId)?.rewardValueInCredits || '-');
