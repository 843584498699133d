/** The cards of files that are on their way, for lists that will hold them. */
export { PendingFileRowsComponent } from './uploads/pending-file-rows.component';
