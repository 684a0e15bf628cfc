/** The icons that the kit uses itself, and those that many screens share. Others are made with `outlineIcon`. */
import SvgIcon from '@mui/material/SvgIcon';
import {
  ArrowLeft,
  Ban,
  Brush,
  CaseSensitive,
  Check,
  ChevronDown,
  ChevronRight,
  CircleAlert,
  CircleHelp,
  ClipboardPaste,
  Coins,
  Copy,
  Download,
  EllipsisVertical,
  ExternalLink,
  Eye,
  EyeOff,
  File,
  Folder,
  GraduationCap,
  GripVertical,
  History,
  Image,
  Info,
  Layers,
  ListFilter,
  Lock,
  Pencil,
  Play,
  Plus,
  Redo2,
  RefreshCw,
  RotateCcw,
  Search,
  Settings,
  Share2,
  SkipBack,
  SkipForward,
  SlidersHorizontal,
  Square,
  SquareCheck,
  Trash2,
  TriangleAlert,
  Trophy,
  Undo2,
  Upload,
  User,
  Variable,
  X,
} from 'lucide-react';
import { memo } from 'react';
import { type IconProps, outlineIcon } from './outlineIcon';

/**
 * Each call creates a new memoized component, so icons are made once here, when the module loads.
 * Made during a render, an icon would be a new component type every time, and React would remount
 * it.
 */
export const AddIcon = outlineIcon(Plus);
export const BackIcon = outlineIcon(ArrowLeft);
export const BrushIcon = outlineIcon(Brush);
export const CheckIcon = outlineIcon(Check);
export const CheckedBoxIcon = outlineIcon(SquareCheck);
export const CloseIcon = outlineIcon(X);
export const CoinIcon = outlineIcon(Coins);
/**
 * Pairs with `ExpandedIcon`: the chevron points right when closed and down when open.
 */
export const CollapsedIcon = outlineIcon(ChevronRight);
export const CopyIcon = outlineIcon(Copy);
export const DeleteIcon = outlineIcon(Trash2);
export const DownloadIcon = outlineIcon(Download);
export const DragIndicatorIcon = outlineIcon(GripVertical);
export const EditIcon = outlineIcon(Pencil);
/**
 * Pairs with `CheckedBoxIcon`, which is a square with a check in it.
 */
export const EmptyBoxIcon = outlineIcon(Square);
export const ErrorIcon = outlineIcon(CircleAlert);
export const ExpandedIcon = outlineIcon(ChevronDown);
export const ExportIcon = outlineIcon(Upload);
/**
 * `File`, like `Image` and `History`, is the Lucide drawing imported above. In this module it
 * hides the browser global of the same name.
 */
export const FileIcon = outlineIcon(File);
export const FilterIcon = outlineIcon(ListFilter);
export const FolderIcon = outlineIcon(Folder);
export const HelpIcon = outlineIcon(CircleHelp);
export const HistoryIcon = outlineIcon(History);
export const ImageIcon = outlineIcon(Image);
export const InfoIcon = outlineIcon(Info);
export const LayerIcon = outlineIcon(Layers);
export const LockedIcon = outlineIcon(Lock);
export const MatchCaseIcon = outlineIcon(CaseSensitive);
export const MoreIcon = outlineIcon(EllipsisVertical);
export const OpenInNewIcon = outlineIcon(ExternalLink);
export const PasteIcon = outlineIcon(ClipboardPaste);
export const PersonIcon = outlineIcon(User);
export const PlayIcon = outlineIcon(Play);
export const PropertiesIcon = outlineIcon(SlidersHorizontal);
export const RedoIcon = outlineIcon(Redo2);
export const ReloadIcon = outlineIcon(RefreshCw);
export const ResetIcon = outlineIcon(RotateCcw);
export const SealedIcon = outlineIcon(Ban);
export const SearchIcon = outlineIcon(Search);
export const SettingsIcon = outlineIcon(Settings);
export const ShareIcon = outlineIcon(Share2);
export const SkipBackIcon = outlineIcon(SkipBack);
export const SkipForwardIcon = outlineIcon(SkipForward);
/**
 * The same drawing as `EmptyBoxIcon`, but a separate component, so either can get another drawing
 * without affecting the other.
 */
export const StopIcon = outlineIcon(Square);
export const TrophyIcon = outlineIcon(Trophy);
export const TutorialIcon = outlineIcon(GraduationCap);
export const UndoIcon = outlineIcon(Undo2);
export const VariableIcon = outlineIcon(Variable);
export const VisibilityIcon = outlineIcon(Eye);
export const VisibilityOffIcon = outlineIcon(EyeOff);
export const WarningIcon = outlineIcon(TriangleAlert);

/**
 * Spread onto the paths drawn by hand below. `SvgIcon` fills its content with the current colour,
 * so a path needs its own `none` to stay an outline. `as const` keeps 'round' a literal, as the
 * SVG props don't accept just any string.
 */
const outline = {
  fill: 'none',
  stroke: 'currentColor',
  strokeWidth: 1.5,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const;

/**
 * The view box is wider than it is high, and SVG keeps proportions by default. In a 24 by 24 icon
 * it is scaled by 24 / 16 = 1.5 to 24 by 18, with 3 left free above and below. The props come
 * after `viewBox`, so a caller can override it.
 */
export const CloudIcon = memo((props: IconProps) => (
  <SvgIcon viewBox="0 0 16 12" {...props}>
    <path d="M4.4 11A3.4 3.4 0 0 1 4 4.25a4.3 4.3 0 0 1 8.2.9A2.95 2.95 0 0 1 12 11Z" {...outline} />
  </SvgIcon>
));

/**
 * One path with three parts: the screen, its stand and the foot. The stroke scales with the view
 * box: at 24 pixels, 1.5 units of 16 come out 2.25 pixels wide.
 */
export const DesktopIcon = memo((props: IconProps) => (
  <SvgIcon viewBox="0 0 16 16" {...props}>
    <path
      d="M2.75 2.5h10.5a1 1 0 0 1 1 1v7a1 1 0 0 1-1 1H2.75a1 1 0 0 1-1-1v-7a1 1 0 0 1 1-1ZM8 11.5V14M5.25 14h5.5"
      {...outline}
    />
  </SvgIcon>
));

/**
 * The bars have no fill of their own and inherit the icon's colour. They span 3.5 to 6.5 and 9.5
 * to 12.5, which is symmetric around the middle, 8.
 */
export const PauseIcon = memo((props: IconProps) => (
  <SvgIcon viewBox="0 0 16 16" {...props}>
    <rect x="3.5" y="2.5" width="3" height="11" rx="1" />
    <rect x="9.5" y="2.5" width="3" height="11" rx="1" />
  </SvgIcon>
));

/**
 * A filled bar rather than a stroke. It spans 7.25 to 8.75, centred on 8, and a radius of half its
 * height makes the ends round.
 */
export const RemoveIcon = memo((props: IconProps) => (
  <SvgIcon viewBox="0 0 16 16" {...props}>
    <rect x="3" y="7.25" width="10" height="1.5" rx="0.75" />
  </SvgIcon>
));

/**
 * A closed slanted bar and two separate strokes, which stop short of it so that they seem to pass
 * behind.
 */
export const XLogoIcon = memo((props: IconProps) => (
  <SvgIcon viewBox="0 0 24 24" {...props}>
    <path d="M4.5 4.5h3.8l11.2 15h-3.8ZM19 4.5l-6 6.4M5 19.5l6-6.5" {...outline} />
  </SvgIcon>
));

/** Filled, and in its own two colours: it says "done" on every background. */
export const ValidIcon = memo((props: IconProps) => (
  <SvgIcon viewBox="0 0 24 24" {...props}>
    <circle cx="12" cy="12" r="10" fill="#45D9A1" />
    <path
      d="m7.5 12.3 3 3 6-6.3"
      fill="none"
      stroke="#32323B"
      strokeWidth="2"
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </SvgIcon>
));
