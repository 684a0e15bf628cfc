/*
 * Opens the file chooser of the operating system by running a command, and reads the chosen paths
 * from its output. The options are first brought into one common form, from which each platform's
 * builder makes its arguments or script; the resulting list is then run in order until one command
 * ends with a choice or a cancellation. The builders and the reader share a convention: one path
 * per line, and exit code 0 with no path when a script was cancelled.
 */
import { isAbsolute, join, win32 } from 'node:path';
import type { FileFilter } from '../api';
import { type Command, run } from '../system/run';
import type { ChooserOptions, ChooserStart } from './fileChooser';

/** Both cases of an extension, for case-sensitive choosers. */
const toPatterns = ({ extensions }: FileFilter): string[] =>
  extensions.flatMap((extension) =>
    extension === '*' ? ['*'] : [...new Set([`*.${extension}`, `*.${extension.toUpperCase()}`])],
  );

interface Wishes {
  title: string;
  defaultPath: string;
  filters: FileFilter[];
  isSave: boolean;
  isFolder: boolean;
  isMultiple: boolean;
}

/**
 * An empty defaultPath means that the caller named none, and zenity then gets no --filename. The
 * AppleScript and PowerShell builders take folder and name from start instead, which is why they
 * need it as a second parameter.
 */
const getWishes = ({ kind, options }: ChooserOptions, start: ChooserStart): Wishes => {
  const properties: readonly string[] = options.properties ?? [];
  return {
    title: options.title ?? options.message ?? (kind === 'save' ? 'Save' : 'Open'),
    defaultPath: options.defaultPath ? join(start.folder, start.name) : '',
    filters: options.filters ?? [],
    isSave: kind === 'save',
    isFolder: properties.includes('openDirectory'),
    isMultiple: properties.includes('multiSelections'),
  };
};

/**
 * Several paths are separated by line feeds, because zenity's own separator is "|" and
 * chooseWithSystem splits at line ends.
 */
function getZenityCommand(wishes: Wishes): Command {
  const { title, defaultPath, filters, isSave, isFolder, isMultiple } = wishes;
  return [
    'zenity',
    '--file-selection',
    `--title=${title}`,
    ...(defaultPath ? [`--filename=${defaultPath}`] : []),
    ...(isSave ? ['--save', '--confirm-overwrite'] : []),
    ...(isFolder ? ['--directory'] : []),
    ...(isMultiple ? ['--multiple', '--separator=\n'] : []),
    ...filters.map((filter) => `--file-filter=${filter.name} | ${toPatterns(filter).join(' ')}`),
  ];
}

function getKdialogCommand(wishes: Wishes): Command {
  const { title, defaultPath, filters, isSave, isFolder, isMultiple } = wishes;
  // Saving wins over choosing a folder when both are wished.
  const kind = isSave ? '--getsavefilename' : isFolder ? '--getexistingdirectory' : '--getopenfilename';
  // One filter per line, such as "Images (*.png *.PNG)".
  const filter = filters.map((one) => `${one.name} (${toPatterns(one).join(' ')})`).join('\n');
  // The order matters here: the start path must follow the kind of dialog, and the filter must
  // follow the path. Without a default path the argument is "./", which keeps the filter in its
  // position. The prefix also keeps a relative name that begins with "-" from being read as an
  // option.
  return [
    'kdialog',
    '--title',
    title,
    ...(isMultiple ? ['--multiple', '--separate-output'] : []),
    kind,
    isAbsolute(defaultPath) ? defaultPath : `./${defaultPath}`,
    ...(filter && !isFolder ? [filter] : []),
  ];
}

/** What the user or a project named reaches the script as arguments, never as a part of it. */
const appleScript = `on run {kind, theTitle, startFolder, startName, extensions, isMultiple}
try
  set AppleScript's text item delimiters to ","
  set types to text items of extensions
  if kind is "save" then return POSIX path of (choose file name with prompt theTitle default name startName default location (POSIX file startFolder))
  if kind is "folder" then return POSIX path of (choose folder with prompt theTitle default location (POSIX file startFolder))
  if extensions is "" then
    set chosen to choose file with prompt theTitle default location (POSIX file startFolder) multiple selections allowed (isMultiple is "yes")
  else
    set chosen to choose file with prompt theTitle of type types default location (POSIX file startFolder) multiple selections allowed (isMultiple is "yes")
  end if
  if class of chosen is not list then set chosen to {chosen}
  set output to ""
  repeat with one in chosen
    set output to output & POSIX path of one & linefeed
  end repeat
  return output
on error number -128
  -- The user has cancelled.
  return ""
end try
end run`;

function getAppleCommand(wishes: Wishes, start: ChooserStart): Command {
  const { title, filters, isSave, isFolder, isMultiple } = wishes;
  // The script takes a single list of types, so all filters are merged: "png", "jpg" in one and
  // "pdf" in another become "png,jpg,pdf". A "*" in any of them lifts the restriction for all,
  // passed as an empty text.
  const extensions = filters.flatMap((filter) => filter.extensions);
  // The arguments after the script fill the parameters of its "on run" by position, so both must
  // change together.
  return [
    'osascript',
    '-e',
    appleScript,
    isSave ? 'save' : isFolder ? 'folder' : 'open',
    title,
    start.folder,
    start.name,
    extensions.includes('*') ? '' : extensions.join(),
    isMultiple ? 'yes' : 'no',
  ];
}

/** The options are embedded in the script as encoded data, so nothing in them can escape the string. */
function getPowerShellCommand(wishes: Wishes, start: ChooserStart): Command {
  // Windows Forms wants names and patterns in turn, as in "Images|*.png;*.jpg|All|*.*".
  const filter = wishes.filters
    .map((one) => `${one.name}|${one.extensions.map((e) => `*.${e}`).join(';')}`)
    .join('|');
  // Dialogs ignore a folder with "/" in its path.
  const folder = win32.normalize(start.folder);
  // The normalized folder must come after the spread of start, whose own folder would otherwise
  // replace it.
  const data = Buffer.from(JSON.stringify({ ...wishes, ...start, folder, filter })).toString('base64');
  const script = `
$ErrorActionPreference = 'Stop'
[Console]::OutputEncoding = [Text.Encoding]::UTF8
$wishes = [Text.Encoding]::UTF8.GetString([Convert]::FromBase64String('${data}')) | ConvertFrom-Json
Add-Type -AssemblyName System.Windows.Forms
if ($wishes.isFolder) {
  $dialog = New-Object System.Windows.Forms.FolderBrowserDialog
  $dialog.Description = $wishes.title
  $dialog.SelectedPath = $wishes.folder
} else {
  $dialog = if ($wishes.isSave) { New-Object System.Windows.Forms.SaveFileDialog } else { New-Object System.Windows.Forms.OpenFileDialog }
  $dialog.Title = $wishes.title
  $dialog.InitialDirectory = $wishes.folder
  $dialog.FileName = $wishes.name
  $dialog.Filter = $wishes.filter
  if ($wishes.isMultiple) { $dialog.Multiselect = $true }
}
$owner = New-Object System.Windows.Forms.Form -Property @{ TopMost = $true }
if ($dialog.ShowDialog($owner) -ne 'OK') { exit 0 }
if ($wishes.isFolder) { $dialog.SelectedPath } else { $dialog.FileNames }`;
  // -EncodedCommand expects Base64 of UTF-16LE text, and the dialogs of Windows Forms need the
  // single-threaded apartment of -STA.
  const encoded = Buffer.from(script, 'utf16le').toString('base64');
  return ['powershell.exe', '-NoProfile', '-STA', '-EncodedCommand', encoded];
}

/** The system's own choosers, in the order in which they are tried. */
export function getChooserCommands(
  platform: string,
  chooser: ChooserOptions,
  start: ChooserStart,
): Command[] {
  const wishes = getWishes(chooser, start);
  if (platform === 'darwin') return [getAppleCommand(wishes, start)];
  if (platform === 'win32') return [getPowerShellCommand(wishes, start)];
  return [getZenityCommand(wishes), getKdialogCommand(wishes)];
}

/** What these answer when the user cancels. The scripts above choose nothing then. */
const cancelCodes: Record<string, number> = { zenity: 1, kdialog: 1 };

/** The chosen paths, an empty list when cancelled, or null when the system has no chooser of its own that works. */
export async function chooseWithSystem(commands: Command[], runCommand = run): Promise<string[] | null> {
  for (const command of commands) {
    // Some are not installed.
    const outcome = await runCommand(command).catch(() => null);
    // Blank lines are dropped, so "/a\n/b\n" gives two paths and the empty output of a cancelled
    // script gives an empty list.
    if (outcome?.code === 0) return outcome.output.split(/\r?\n/).filter(Boolean);
    // Commands without an entry in cancelCodes compare with undefined, so their failures move on
    // to the next command, like a rejected run.
    if (outcome && outcome.code === cancelCodes[command[0]]) return [];
  }
  return null;
}
