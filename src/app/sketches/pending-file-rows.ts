/** Cards of files that are being uploaded, for the lists that will contain them. */
export { PendingFileRowsComponent } from './uploads/pending-file-rows.component';
