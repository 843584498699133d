/** What other sections show of files on their way. */
export { PendingFileRowsComponent } from './uploads/pending-file-rows.component';
