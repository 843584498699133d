import type { IconName } from '../../ui/icon/icon-name';
import type { SessionEntityBean } from '../../plan/session-plan';

/** What can be done with a plan as a whole. */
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

/** One row of a plan's menu. */
export interface PlanChoice {
  action: PlanAction;
  text: string;
  icon: IconName;
  /** Stands among those for staff. */
  isForStaff?: boolean;
}

type Rights = Pick<
  SessionEntityBean,
  'canEdit' | 'publishedDate' | 'publishedPage' | 'publishedSessionUrl'
>;

/** How the editor shows a plan. */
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
const DELETE: PlanChoice = { action: 'delete', text: 'Delete', icon: 'far-trash-alt' };
const FOR_STAFF: PlanChoice[] = [
  EDIT,
  { action: 'mobilePreview', text: 'Show Mobile View', icon: 'fal-mobile-alt' },
  { action: 'printPDFForceNew', text: 'Print / PDF (force new)', icon: 'far-file-pdf' },
  { action: 'regenThumb', text: 'RegenThumb', icon: 'far-layer-group' },
].map((choice) => ({ ...choice, isForStaff: true }) as PlanChoice);

const when = (holds: unknown, ...choices: PlanChoice[]): PlanChoice[] => (holds ? choices : []);

/** The menu of a plan in the editor. Who edits has its one way out; the rest waits until then. */
export function fileChoices(plan: Rights, state: EditorState): PlanChoice[] {
  const { isOwner, isEditing, hasChanges, isStaff } = state;
  const isPublic = !!plan.publishedPage;
  if (isEditing) {
    if (isPublic) return [];
    return hasChanges
      ? [{ action: 'close', text: 'Close', icon: 'fal-times-circle' }]
      : [{ action: 'stopEdit', text: 'Stop Editing', icon: 'fal-ban' }];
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
    ...when(isStaff, ...FOR_STAFF),
  ];
}

/** The menu of a plan that is only looked at, as on a phone. */
export function viewerChoices(plan: Rights): PlanChoice[] {
  if (plan.publishedPage) return PAPER;
  return [
    ...when(plan.publishedSessionUrl, SHARE),
    ...PAPER,
    ...when(plan.canEdit, { action: 'sharePlan', text: 'Share Plan', icon: 'far-share-alt' }),
    ...when(plan.canEdit && !plan.publishedSessionUrl, DELETE),
    { action: 'close', text: 'Close', icon: 'fal-times-circle' },
  ];
}

/** The menu of the clipboard, which is a plan in the making. */
export function clipboardChoices(isWide: boolean): PlanChoice[] {
  return [
    ...PAPER,
    ...when(isWide, { ...EDIT, text: 'Edit as Plan' }),
    { action: 'sharePlan', text: 'Share Plan', icon: 'far-share-alt' },
    { action: 'clearClipboard', text: 'Save & New Clipboard', icon: 'fas-layer-plus' },
  ];
}

/** Who may not change a plan can still hand on its public link. */
export function withPublicLink(plan: SessionEntityBean, isOwner = false): SessionEntityBean {
  if (isOwner || plan.canEdit || plan.publishedSessionUrl || !plan.publishId) return plan;
  return { ...plan, publishedSessionUrl: `/published/${plan.publishId}` };
}
