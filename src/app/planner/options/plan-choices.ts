import type { SessionEntityBean } from '../../plan/session-plan';
import type { IconName } from '../../ui/icon/icon-name';

/** Actions in the menu of a plan. */
export type PlanAction =
  | 'stopEdit'
  | 'close'
  | 'share'
  | 'editPlan'
  | 'duplicate'
  | 'printPreview'
  | 'printPDF'
  | 'sharePlan'
  | 'web'
  | 'mail'
  | 'delete'
  | 'mobilePreview'
  | 'printPDFForceNew'
  | 'regenThumb'
  | 'clearClipboard';

/** An entry in a plan's menu. */
export interface PlanChoice {
  action: PlanAction;
  text: string;
  icon: IconName;
  /** Whether the entry is in the part of the menu for staff. */
  isForStaff?: boolean;
}

type Rights = Pick<
  SessionEntityBean,
  'canEdit' | 'publishedDate' | 'publishedPage' | 'publishedSessionUrl'
>;

/** The state of the editor that its menu depends on. */
export interface EditorState {
  isOwner: boolean;
  isEditing: boolean;
  hasChanges: boolean;
  isStaff: boolean;
}

const SHARE: PlanChoice = { action: 'share', text: 'Share', icon: 'far-share-alt' };
const EDIT: PlanChoice = { action: 'editPlan', text: 'Edit Plan', icon: 'far-edit' };
const PAPER: PlanChoice[] = [
  { action: 'printPreview', text: 'Print Preview', icon: 'far-layer-group' },
  { action: 'printPDF', text: 'Print / PDF', icon: 'far-file-pdf' },
];
const CLOSE: PlanChoice = { action: 'close', text: 'Close', icon: 'fal-times-circle' };
const DELETE: PlanChoice = { action: 'delete', text: 'Delete', icon: 'far-trash-alt' };
const FOR_STAFF: PlanChoice[] = [
  EDIT,
  { action: 'mobilePreview', text: 'Show Mobile View', icon: 'fal-mobile-alt' },
  { action: 'printPDFForceNew', text: 'Print / PDF (force new)', icon: 'far-file-pdf' },
  { action: 'regenThumb', text: 'RegenThumb', icon: 'far-layer-group' },
].map((choice) => ({ ...choice, isForStaff: true }) as PlanChoice);

const when = (holds: unknown, ...choices: PlanChoice[]): PlanChoice[] => (holds ? choices : []);

/**
 * Returns the menu of a plan in the editor. In edit mode it only offers to close the plan or stop
 * editing.
 */
export function fileChoices(plan: Rights, state: EditorState): PlanChoice[] {
  const { isOwner, isEditing, hasChanges, isStaff } = state;
  const isPublic = !!plan.publishedPage;
  if (isEditing) {
    if (isPublic) return [];
    return hasChanges ? [CLOSE] : [{ action: 'stopEdit', text: 'Stop Editing', icon: 'fal-ban' }];
  }
  if (isPublic) return PAPER;
  const canEdit = isOwner || plan.canEdit;
  const copy: PlanChoice = { action: 'duplicate', text: 'Duplicate', icon: 'far-copy' };
  const link: PlanChoice = { action: 'web', text: 'Share Web Link', icon: 'far-link' };
  const mail: PlanChoice = { action: 'mail', text: 'Send via Email', icon: 'fas-envelope' };
  return [
    ...when(plan.publishedSessionUrl, SHARE),
    ...when(canEdit && !plan.publishedDate, EDIT, copy),
    ...PAPER,
    ...when(canEdit, link, mail),
    ...when(plan.canEdit && !plan.publishedSessionUrl, DELETE),
    // A copy has changes before it is in edit mode, and the window's own cross is hidden then.
    ...when(hasChanges, CLOSE),
    ...when(isStaff, ...FOR_STAFF),
  ];
}

/** Returns the menu of a plan in the phone view, where it can't be edited. */
export function viewerChoices(plan: Rights): PlanChoice[] {
  if (plan.publishedPage) return PAPER;
  return [
    ...when(plan.publishedSessionUrl, SHARE),
    ...PAPER,
    ...when(plan.canEdit, { action: 'sharePlan', text: 'Share Plan', icon: 'far-share-alt' }),
    ...when(plan.canEdit && !plan.publishedSessionUrl, DELETE),
    CLOSE,
  ];
}

/** Returns the menu of the clipboard, which can be edited as a plan. */
export function clipboardChoices(isWide: boolean): PlanChoice[] {
  return [
    ...PAPER,
    ...when(isWide, { ...EDIT, text: 'Edit as Plan' }),
    { action: 'sharePlan', text: 'Share Plan', icon: 'far-share-alt' },
    { action: 'clearClipboard', text: 'Save & New Clipboard', icon: 'fas-layer-plus' },
  ];
}

/** Adds the public link, which users without edit rights can share. */
export function withPublicLink(plan: SessionEntityBean, isOwner = false): SessionEntityBean {
  if (isOwner || plan.canEdit || plan.publishedSessionUrl || !plan.publishId) return plan;
  return { ...plan, publishedSessionUrl: `/published/${plan.publishId}` };
}
