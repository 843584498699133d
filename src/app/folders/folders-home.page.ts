/** The folder browser, for other sections that open it as a page. */
export { FoldersHomeComponent } from './folders-home/folders-home.component';
