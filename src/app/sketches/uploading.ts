/** What other sections use of the uploads: the window, the files under way, and their cards. */
export { PendingFileRowsComponent } from './uploads/pending-file-rows.component';
export type { UploadFile } from './uploads/upload-file';
export { UploadedFilesService } from './uploads/uploaded-files.service';
export { UploadWindowService } from './uploads/upload-window.service';
export { UploaderService } from './uploads/uploader.service';
