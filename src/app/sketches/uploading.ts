/** The parts of the uploads that other sections use. */
export type { UploadFile } from './uploads/upload-file';
export { UploadedFilesService } from './uploads/uploaded-files.service';
export { UploadWindowService } from './uploads/upload-window.service';
export { UploaderService } from './uploads/uploader.service';
