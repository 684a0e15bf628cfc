/*
 * Builds the table of blockchain actions, conditions and expressions that a game's events can use.
 * It is plain data: each entry joins the wording a creator reads to the name of the function to
 * call, and no wallet or network work happens here. Shared parameters come first, then small
 * helpers that shape an entry, add a sentence to it and group the results. An entry passes from
 * `entry`, through `plain` where it needs no scene, to `doing`, `asking` or `checking`, and ends
 * in a `section`. Expressions skip the sentence step. The helpers are constants, so they must
 * stand above the table that calls them while the module loads.
 */
import { choice, expression, number, type Parameter, type Parameters, text } from '@core/tables/parameters';
import type { Action, Condition, Entry, Section } from '@core/tables/sections';

/**
 * A path, not image data. `section` uses it for both the large and the small icon, so changing it
 * here changes the picture of each section that does not set its own.
 */
export const icon = 'JsPlatform/Extensions/blockchain.svg';

/** The actions that take time. Events ask by these names how one ended. */
const statusNames = [
  'Connect wallet',
  'Switch network',
  'Read balance',
  'Read token balance',
  'Load chain settings',
  'Get swap quote',
  'Swap',
  'Sign in',
  'Give reward',
  'Spend value',
  'Read values',
  'Buy item',
  'Claim',
  'Claim daily reward',
  'Read quests',
  'Submit score',
  'Load leaderboard',
] as const;
/**
 * The union is taken from the list itself, so a name added there extends this type and the
 * `status` dropdown together. It depends on `as const`: without it the type would widen to plain
 * `string` and a misspelt name would compile. The names are those given to `runBlockchainAction`,
 * not the titles of the entries. For example, the entry titled "Claim value" is asked about as
 * "Claim", and "Switch wallet to the game network" as "Switch network".
 */
export type StatusName = (typeof statusNames)[number];

/**
 * Builds a text parameter that a creator may leave as it is, because it starts with a default.
 * `longDescription` is written after the spread, so it replaces whatever `text` may have set, and
 * it is undefined when the caller gives none, as with the reason in SpendValue. Use it where the
 * called function can do without the value; a required text, such as the event name in GiveReward,
 * uses `text` without a default.
 */
const optional = (label: string, longDescription?: string): Parameter => ({
  ...text(label, '""'),
  longDescription,
});
/**
 * The wording is also the value that `showWalletButton` works with: it tests for a start of
 * "Bottom" and an end of "left", with exact case. "Bottom left" passes both tests and "Top right"
 * passes neither. Writing "Bottom Left" here would still compile but would put the button on the
 * right. The default has double quotes inside the single ones because it is the source of a text
 * expression.
 */
const corner = choice('Corner', ['Top right', 'Top left', 'Bottom right', 'Bottom left'], '"Top right"');
/**
 * Shared by the quote and the swap, so both ask for the side and the amount in the same way and a
 * creator can give them the same values. Swap spreads this object and adds its slippage after it.
 * The amount is a text, not a number, so that its decimal digits can be passed on as typed: a
 * JavaScript number holds only about 15 to 17 significant digits, too few for some token amounts.
 * The slippage is a small percentage and is a number expression, with the unquoted default 1.
 */
const trade = {
  side: choice('Buy or sell', ['Buy', 'Sell'], '"Buy"'),
  amount: text('Amount to pay (for example "0.5")'),
};
/**
 * One parameter set for the three Status conditions: succeeded, failed and running. As the choices
 * come from `statusNames`, a creator picks a name instead of typing one, and cannot ask about an
 * action that is not in the list. The default must be one of these names, so it has to follow if
 * "Connect wallet" is renamed.
 */
const status = { action: choice('Action', statusNames, '"Connect wallet"') };
/**
 * Used for reading a token balance, for comparing it and for the TokenBalance expression. These
 * three belong together: the action reads the balance of one mint, and the other two look up what
 * was last read for the mint they are given, so events must name the same address in each. BuyItem
 * has a `mint` of its own, since there the field means the payment and has another label.
 */
const mint = text('Solana mint address');
/**
 * A bare parameter, unlike `quest`, `board` and `place` below, because it is often joined with
 * others, as in `{ currency, amount }`. The shorthand also makes the key `currency`, which is the
 * word that sentences such as "Take {amount} of {currency}" refer to. Renaming this constant would
 * rename the key in each of those places and leave the braces pointing at nothing.
 */
const currency = text('Value name (for example "coins")');
/**
 * Already wrapped under its key, so it can be handed to `entry` as the whole parameter set. The
 * key has to stay `quest`, because the sentence of QuestDone refers to it in braces.
 */
const quest = { quest: text('Quest name (for example "collector")') };
/**
 * Loading a leaderboard and opening its window receive this same object, not copies, so treat it
 * as read-only: a change made for one entry would show up in the other. SubmitScore needs a score
 * as well and spreads it into a new object, which leaves this one untouched.
 */
const board = { board: text('Leaderboard name (for example "high_score")') };
/**
 * Places count from 1, not from 0 as array positions do: 1 is the top of the leaderboard.
 * LeaderboardScore and LeaderboardPlayer both take it, so events can use one number to get the
 * score and the player of the same row. For example, a loop over a top ten runs from 1 to 10.
 */
const place = { place: number('Place (from 1)') };

/**
 * Fills in what the sections have in common, then spreads `content` last, so a section can
 * override any of these values. `Partial` lets a call give just what it has: the Leaderboards
 * section with conditions passes `context` and `conditions`, and gets the group, both icons and
 * the tools from here. A `context` given here stands beside the entries and covers the section as
 * a whole, while `plain` marks a single entry in a section where others do need the scene.
 */
const section = (group: string, content: Partial<Section>): Section => ({
  group,
  icon,
  smallIcon: icon,
  tools: 'blockchain',
  ...content,
});
/** These only read what the game knows already, whatever the scene. */
const plain = (entry: Entry): Entry => ({ ...entry, context: 'none' });
/**
 * Turns positional arguments into an entry. The first three are all strings, so the compiler does
 * not notice when two are swapped: the order is title, function name, help. `call` is a name and
 * not a reference, so a renamed function is not caught here either. For example,
 * "showWalletButton", "hideWalletButton" and "isWalletButtonShown" have to match the keys that the
 * wallet button adds to `blockchain`. Without parameters the property is present but undefined.
 */
const entry = (name: string, call: string, help: string, parameters?: Parameters): Entry => ({
  name,
  help,
  parameters,
  call,
});
/**
 * For actions that set no `waits`, such as hiding the button or closing a window. Words in braces
 * in the sentence are keys of the entry's parameters: "{corner}" needs a parameter called
 * `corner`, and nothing in the types checks this. Put `plain` inside this call, not around it: its
 * result is typed as an `Entry`, so outside it the sentence would be lost to the compiler. The
 * spread carries the context through.
 */
const doing = (sentence: string, of: Entry): Action => ({ ...of, sentence });
/**
 * For actions whose result comes later, after a wallet or the platform has answered; `waits` marks
 * that waiting for the end is a choice. The entries made with this helper and the names in
 * `statusNames` match one to one, so a new one needs a name there too. Otherwise events could
 * start it but could not pick it in "Action succeeded", "Action failed" or "Action is running".
 */
const asking = (sentence: string, of: Entry): Action => ({ ...of, sentence, waits: 'optionally' });
/**
 * Builds the same object as `doing`, but typed as a `Condition`, which keeps the two kinds apart
 * for a reader and shows where each belongs. There is no `waits` here: a condition has to answer
 * at once. `isWalletButtonShown`, for example, just compares a variable with null. Where fresh
 * data is needed, an action reads it first and the condition looks at the result, as with
 * ReadBalance and BalanceAtLeast.
 */
const checking = (sentence: string, of: Entry): Condition => ({ ...of, sentence });

/**
 * Group names come back several times on purpose of structure: actions stand first, then
 * conditions, then expressions, and a group is split again where a part of it needs another
 * context. Wallet, for example, has one section with the context "none" for WalletButtonShown and
 * another where only some conditions are `plain`. The keys matter beyond this table: help texts
 * name expressions by them, so Blockchain::SwapQuote refers to the key SwapQuote under `texts`.
 * When you rename a key, search the help texts as well. Amounts that need all their digits are
 * under `texts`, and simple counts under `numbers`.
 */
export const sections: Section[] = [
  section('Wallet', {
    actions: {
      ConnectWallet: asking(
        'Connect the player wallet (preferred wallet: {wallet})',
        entry(
          'Connect wallet',
          'connectWallet',
          'Ask the player to connect their wallet (Phantom, Solflare...) and switch it to the game\'s network. Use the conditions "Action succeeded" / "Action failed" with "Connect wallet" to know the result.',
          {
            wallet: optional(
              'Preferred wallet name (optional)',
              'For example "Phantom" or "Solflare". If empty or not installed, the first wallet found is used.',
            ),
          },
        ),
      ),
      DisconnectWallet: doing(
        'Disconnect the player wallet',
        entry('Disconnect wallet', 'disconnectWallet', 'Forget the connected wallet in this game.'),
      ),
      SwitchToGameNetwork: asking(
        "Switch the player wallet to the game's network",
        entry(
          'Switch wallet to the game network',
          'switchToGameNetwork',
          "Ask the wallet to switch to the game's network (it's added to the wallet if needed).",
        ),
      ),
    },
  }),
  section('Balances', {
    actions: {
      ReadBalance: asking(
        'Read the player balance',
        entry(
          'Read balance',
          'refreshBalance',
          "Read the wallet's balance of the network's own coin (for example SOL). Then use the expression Blockchain::Balance.",
        ),
      ),
      ReadTokenBalance: asking(
        'Read the player balance of token {mint}',
        entry(
          'Read token balance',
          'refreshTokenBalance',
          "Read the wallet's balance of a token (SPL). Then use the expression Blockchain::TokenBalance.",
          { mint },
        ),
      ),
    },
  }),
  section('Platform', {
    actions: {
      LoadChainSettings: asking(
        "Load the game's chain settings from the platform",
        entry(
          'Load chain settings',
          'loadChainSettings',
          "Read the game's chain settings from the platform again: network, token, shop, rewards, and whether transactions are allowed. A game with a game ID does this by itself when it starts.",
        ),
      ),
    },
  }),
  section('Wallet', {
    actions: {
      ShowWalletButton: doing(
        'Show the wallet button (corner: {corner})',
        entry(
          'Show wallet button',
          'showWalletButton',
          'Show the built-in wallet button in a corner of the game: "Connect wallet", then the balance and the address, and "Swap" once the game has a token that can be traded. It needs no other events and works in 2D and 3D games. It goes away by itself when the scene ends; show it on a title or pause screen and hide it while playing.',
          { corner },
        ),
      ),
      HideWalletButton: doing(
        'Hide the wallet button',
        plain(
          entry(
            'Hide wallet button',
            'hideWalletButton',
            'Hide the built-in wallet button. The wallet stays connected.',
          ),
        ),
      ),
    },
  }),
  section('Swap', {
    actions: {
      OpenSwapPanel: doing(
        'Open the swap window',
        entry(
          'Open swap window',
          'openSwapPanel',
          "Show the built-in window where the player buys or sells the game's token: amount, price, fee, and one button. It works in 2D and 3D games and needs no other events. The token is the one linked to the game on the platform.",
        ),
      ),
      CloseSwapPanel: doing(
        'Close the swap window',
        plain(entry('Close swap window', 'closeSwapPanel', 'Close the built-in swap window if it is open.')),
      ),
      GetSwapQuote: asking(
        'Get a quote to {side} the game token for the amount {amount}',
        entry(
          'Get swap quote',
          'getSwapQuote',
          'Ask the pool how much the player would get for an amount, without sending anything. Buy: the amount is in the pair coin (for example SOL) and the answer is in the game token. Sell: the other way round. Then use the expressions Blockchain::SwapQuote and Blockchain::TokenPrice.',
          trade,
        ),
      ),
      Swap: asking(
        '{side} the game token for the amount {amount} (slippage: {slippage}%)',
        entry(
          'Swap',
          'swapTokens',
          'Buy or sell the game token. The player confirms it in their wallet. A fresh quote is taken right before sending; if the price moves by more than the slippage, nothing is swapped. Use the conditions "Action succeeded" / "Action failed" with "Swap", and "Swap was cancelled".',
          {
            ...trade,
            slippage: {
              ...expression('Slippage in percent', '1'),
              longDescription:
                'How far the price may move against the player before the swap is undone. 1 means 1%. The most a game can allow is 5%.',
            },
          },
        ),
      ),
    },
  }),
  section('Economy', {
    actions: {
      SignIn: asking(
        'Sign the player in to the platform',
        entry(
          'Sign in',
          'signIn',
          "Ask the connected wallet for one signature that proves the player owns it. It is for this game only, sends nothing and costs nothing. A player must be signed in to earn, spend or withdraw the game's values. The built-in wallet button does this by itself when the game has values.",
        ),
      ),
      SignOut: doing(
        'Sign the player out',
        entry('Sign out', 'signOut', 'Forget the sign-in. The wallet stays connected.'),
      ),
      GiveReward: asking(
        'Give the player the reward for {event}',
        entry(
          'Give reward',
          'giveReward',
          "Tell the platform that something happened to the player: a level finished, a coin picked up, a boss beaten. What it gives, and how often, is set for this event in the game's economy on the platform, not here: a game cannot name an amount. Nothing is given while the player is not signed in. Then use the expression Blockchain::LastRewardAmount.",
          { event: text('Event name (for example "level_done")') },
        ),
      ),
      SpendValue: asking(
        'Take {amount} of {currency} from the player (for: {reason})',
        entry(
          'Spend value',
          'spendValue',
          'Take some of a value from the player, for example the price of an extra life in coins. With too little the action fails and nothing is taken: use the condition "Action succeeded" with "Spend value" before giving what was paid for.',
          {
            currency,
            amount: text('Amount (a whole number, for example "10")'),
            reason: optional('What it is for (optional, kept in the history)'),
          },
        ),
      ),
      ReadValues: asking(
        "Read the player's values",
        entry(
          'Read values',
          'readValues',
          "Read the signed-in player's values from the platform again. They are also read at sign-in and after every reward, spend and withdrawal.",
        ),
      ),
      BuyItem: asking(
        'Buy {item} with {mint} for at most {price} base units',
        entry(
          'Buy item',
          'buyItem',
          'Ask the signed-in player to pay from their Solana wallet. Grant the item when Buy item succeeds after finalization.',
          {
            item: text('Shop item key'),
            mint: text('Payment mint (empty for SOL)'),
            price: text('Maximum price in base units, excluding account deposits and network fees'),
          },
        ),
      ),
      ClaimValue: asking(
        'Withdraw {amount} of {currency} to the player wallet',
        entry(
          'Claim value',
          'claimValue',
          'Turn a value into tokens from the game\'s reward pool: the platform signs a withdrawal, the player confirms one transaction in their wallet. Only values the creator made withdrawable. Leave the amount empty for everything. Use the conditions "Action succeeded" / "Action failed" with "Claim".',
          { currency, amount: optional('Amount (empty = everything)') },
        ),
      ),
      ClaimDailyReward: asking(
        "Take the player's daily reward",
        entry(
          'Claim daily reward',
          'claimDailyReward',
          "Take today's reward for the signed-in player. It can be taken once a day (the day changes at midnight UTC); what it gives, and how it grows for days in a row, is set in the game's economy on the platform. The wallet button offers the same with one click. Then use the expression Blockchain::LastDailyReward.",
        ),
      ),
      ReadQuests: asking(
        "Read the player's quests and daily reward",
        entry(
          'Read quests',
          'readQuests',
          'Read the signed-in player\'s quests and daily reward from the platform. Quests also update by themselves when "Give reward" reports the event they count.',
        ),
      ),
    },
  }),
  section('Leaderboards', {
    actions: {
      SubmitScore: asking(
        'Send the score {score} to the leaderboard {board}',
        entry(
          'Submit score',
          'submitScore',
          "Send the signed-in player's score to a leaderboard of the game. The platform keeps each player's best score of the period (the day, the week, or all time, as set for the leaderboard). Nothing is sent while the player is not signed in.",
          { ...board, score: expression('Score (a whole number)') },
        ),
      ),
      LoadLeaderboard: asking(
        'Load the leaderboard {board}',
        entry(
          'Load leaderboard',
          'loadLeaderboard',
          'Read the top ten of a leaderboard, to show it with your own objects (expressions LeaderboardPlayer, LeaderboardScore, MyRank). To show the ready-made window instead, use "Open leaderboard window".',
          board,
        ),
      ),
      OpenLeaderboardWindow: doing(
        'Open the window of the leaderboard {board}',
        entry(
          'Open leaderboard window',
          'openLeaderboardWindow',
          "Show a leaderboard over the game: the top ten, the prizes, the player's own place, and the places of the period before. The player closes it with the cross or Escape. The wallet button offers the same from its menu.",
          board,
        ),
      ),
      CloseLeaderboardWindow: doing(
        'Close the leaderboard window',
        plain(
          entry(
            'Close leaderboard window',
            'closeLeaderboardWindow',
            'Close the leaderboard window if it is open.',
          ),
        ),
      ),
    },
  }),

  section('Economy', {
    conditions: {
      DailyRewardReady: checking(
        'The daily reward is ready',
        entry(
          'Daily reward is ready',
          'isDailyRewardReady',
          'Check if the signed-in player can take the daily reward now (known after signing in with the wallet button, or after "Read quests").',
        ),
      ),
      QuestDone: checking(
        'The quest {quest} is done',
        entry('Quest is done', 'isQuestDone', 'Check if the signed-in player has completed a quest.', quest),
      ),
      QuestCompleted: checking(
        'A quest was just completed',
        entry(
          'A quest was completed',
          'wasQuestCompleted',
          'True once each time the player completes a quest (its reward is already given). The expressions Blockchain::LastCompletedQuest and Blockchain::LastCompletedQuestTitle then name it.',
        ),
      ),
    },
  }),
  section('Leaderboards', {
    context: 'none',
    conditions: {
      LeaderboardWindowOpen: checking(
        'The leaderboard window is open',
        entry(
          'Leaderboard window is open',
          'isLeaderboardWindowOpen',
          'Check if the leaderboard window is on screen.',
        ),
      ),
      LastScoreWasBest: checking(
        'The last score sent was a new best',
        entry(
          'Last score was a new best',
          'wasLastScoreABest',
          'Check if the last "Submit score" was the player\'s best of the period.',
        ),
      ),
    },
  }),
  section('Economy', {
    conditions: {
      SignedIn: checking(
        'The player is signed in',
        entry(
          'Player is signed in',
          'isSignedIn',
          'Check if the player has signed in to the platform in this game.',
        ),
      ),
      ValueAtLeast: checking(
        'The player has at least {amount} of {currency}',
        plain(
          entry(
            'Value is at least',
            'isValueAtLeast',
            'Compare how much of a value the signed-in player has with a number.',
            { currency, amount: expression('Amount') },
          ),
        ),
      ),
      ValueClaimable: checking(
        '{currency} can be withdrawn',
        plain(
          entry(
            'Value can be withdrawn',
            'isValueClaimable',
            'Check if the creator made this value withdrawable on the platform.',
            { currency },
          ),
        ),
      ),
      ClaimCancelled: checking(
        'The player cancelled the last withdrawal',
        plain(
          entry(
            'Claim was cancelled',
            'wasClaimCancelled',
            'Check if the player said no in their wallet during the last withdrawal. The points stay set aside for a few minutes; another "Claim value" finishes it.',
          ),
        ),
      ),
    },
  }),
  section('Wallet', {
    context: 'none',
    conditions: {
      WalletButtonShown: checking(
        'The wallet button is shown',
        entry(
          'Wallet button is shown',
          'isWalletButtonShown',
          'Check if the built-in wallet button is on screen.',
        ),
      ),
    },
  }),
  section('Platform', {
    conditions: {
      ConnectedToPlatform: checking(
        'The game is connected to the platform',
        entry(
          'Game is connected to the platform',
          'isGameConnectedToPlatform',
          'Check if the game has a game ID on the platform (set in Game properties > Blockchain). Such a game reads its network, its token and where the token trades from the platform.',
        ),
      ),
    },
  }),
  section('Swap', {
    context: 'none',
    conditions: {
      SwapAvailable: checking(
        'The game token can be swapped',
        entry(
          'Swap is available',
          'isSwapAvailable',
          "Check if the game has a token that can be swapped right now (a token is linked on the platform, its pool is known and swapping is not paused). Use it to show or hide the game's swap button.",
        ),
      ),
      SwapCancelled: checking(
        'The player cancelled the last swap',
        entry(
          'Swap was cancelled',
          'wasSwapCancelled',
          'Check if the player said no in their wallet during the last swap.',
        ),
      ),
      SwapPanelOpen: checking(
        'The swap window is open',
        entry('Swap window is open', 'isSwapPanelOpen', 'Check if the built-in swap window is on screen.'),
      ),
    },
  }),
  section('Platform', {
    conditions: {
      TransactionsAllowed: checking(
        'Transactions are allowed',
        entry(
          'Transactions are allowed',
          'areTransactionsAllowed',
          'Check if the game may ask the player to send a transaction right now. On a mainnet this needs "Allow mainnet transactions" in the game settings and the platform\'s go. The reason is in the expression Blockchain::TransactionsBlockedReason.',
        ),
      ),
      ChainSettingsLoaded: checking(
        'The chain settings are loaded',
        plain(
          entry(
            'Chain settings are loaded',
            'areChainSettingsLoaded',
            "Check if the game's chain settings were read from the platform.",
          ),
        ),
      ),
    },
  }),
  section('Wallet', {
    conditions: {
      IsWalletAvailable: checking(
        'A wallet is installed',
        plain(
          entry(
            'A wallet is installed',
            'isWalletAvailable',
            'Check if the player has a wallet in this browser.',
          ),
        ),
      ),
      IsWalletConnected: checking(
        'The player wallet is connected',
        plain(
          entry('Wallet is connected', 'isWalletConnected', "Check if the player's wallet is connected."),
        ),
      ),
      IsOnGameNetwork: checking(
        "The player wallet is on the game's network",
        entry(
          'Wallet is on the game network',
          'isOnGameNetwork',
          "Check if the connected wallet is on the game's network.",
        ),
      ),
    },
  }),
  section('Status', {
    context: 'none',
    conditions: {
      ActionSucceeded: checking(
        'Blockchain action {action} succeeded',
        entry(
          'Action succeeded',
          'hasActionSucceeded',
          'Check if the last run of a blockchain action succeeded.',
          status,
        ),
      ),
      ActionFailed: checking(
        'Blockchain action {action} failed',
        entry(
          'Action failed',
          'hasActionFailed',
          'Check if the last run of a blockchain action failed. The reason is in the expression Blockchain::LastError.',
          status,
        ),
      ),
      ActionRunning: checking(
        'Blockchain action {action} is running',
        entry(
          'Action is running',
          'isActionRunning',
          'Check if a blockchain action is still running (for example, waiting for the player in the wallet).',
          status,
        ),
      ),
    },
  }),
  section('Balances', {
    conditions: {
      BalanceAtLeast: checking(
        'The player balance is at least {amount}',
        entry(
          'Balance is at least',
          'isBalanceAtLeast',
          'Compare the last read balance (network coin) with an amount, exactly. Read the balance first.',
          { amount: text('Amount (for example "0.5")') },
        ),
      ),
      TokenBalanceAtLeast: checking(
        'The player balance of token {mint} is at least {amount}',
        plain(
          entry(
            'Token balance is at least',
            'isTokenBalanceAtLeast',
            'Compare the last read balance of a token with an amount, exactly. Read the token balance first.',
            { mint, amount: text('Amount (for example "10")') },
          ),
        ),
      ),
    },
  }),

  section('Wallet', {
    texts: {
      WalletAddress: plain(
        entry('Wallet address', 'getWalletAddress', 'The address of the connected wallet (empty if none).'),
      ),
      ShortWalletAddress: plain(
        entry(
          'Short wallet address',
          'getShortWalletAddress',
          'The wallet address, shortened for display (9H5e…9f3c).',
        ),
      ),
      WalletName: plain(
        entry('Wallet name', 'getWalletName', 'The name of the connected wallet app (for example Phantom).'),
      ),
      NetworkName: entry('Game network name', 'getNetworkName', "The name of the game's network."),
    },
  }),
  section('Balances', {
    context: 'none',
    texts: {
      Balance: entry(
        'Balance',
        'getBalance',
        "The last read balance of the network's own coin, as a text with all its digits. Empty before it was read.",
      ),
      TokenBalance: entry(
        'Token balance',
        'getTokenBalance',
        'The last read balance of a token, as a text with all its digits. Empty before it was read.',
        { mint },
      ),
    },
  }),
  section('Swap', {
    context: 'none',
    texts: {
      SwapQuote: entry(
        'Swap quote',
        'getQuotedAmount',
        'How much the player would get, as "Get swap quote" was told.',
      ),
      TokenPrice: entry(
        'Token price',
        'getTokenPrice',
        'The price of one game token in the pair coin, as "Get swap quote" was told.',
      ),
    },
  }),
  section('Platform', {
    texts: {
      TransactionsBlockedReason: entry(
        'Why transactions are blocked',
        'getTransactionsBlockedReason',
        'Why the game may not ask the player to send a transaction now. Empty when it may.',
      ),
    },
  }),
  section('Status', {
    context: 'none',
    texts: {
      LastError: entry('Last error', 'getLastError', 'Why the last blockchain action that failed did so.'),
    },
  }),
  section('Economy', {
    context: 'none',
    numbers: {
      Value: entry('Value', 'getValue', 'How much of a value the signed-in player has.', { currency }),
      LastRewardAmount: entry(
        'Last reward',
        'getLastRewardAmount',
        'How much the last "Give reward" gave; 0 when it gave nothing.',
      ),
      LastDailyReward: entry(
        'Last daily reward',
        'getLastDailyReward',
        'How much the last "Claim daily reward" gave.',
      ),
    },
    texts: {
      ValueText: entry(
        'Value as text',
        'getValueText',
        'How much of a value the signed-in player has, with all digits of a large amount.',
        { currency },
      ),
      LastCompletedQuest: entry(
        'Last completed quest',
        'getLastCompletedQuest',
        'The name of the quest that "A quest was completed" has just reported.',
      ),
      LastCompletedQuestTitle: entry(
        'Title of the last completed quest',
        'getLastCompletedQuestTitle',
        'The title of the quest that "A quest was completed" has just reported.',
      ),
    },
  }),
  section('Leaderboards', {
    context: 'none',
    numbers: {
      LeaderboardScore: entry(
        'Score on the leaderboard',
        'getLeaderboardScore',
        'A score of the leaderboard that was loaded; 0 when nobody has this place.',
        place,
      ),
      MyRank: entry(
        "Player's place",
        'getMyRank',
        "The player's own place on the leaderboard that was loaded; 0 without a score.",
      ),
    },
    texts: {
      LeaderboardPlayer: entry(
        'Player on the leaderboard',
        'getLeaderboardPlayer',
        'A player of the leaderboard that was loaded; empty when nobody has this place.',
        place,
      ),
    },
  }),
];
