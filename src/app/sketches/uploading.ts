/** What other sections use of the uploads: the window, and the files under way. */
export type { UploadFile } from './uploads/upload-file';
export { UploadedFilesService } from './uploads/uploaded-files.service';
export { UploadWindowService } from './uploads/upload-window.service';
export { UploaderService } from './uploads/uploader.service';
