/** The folder browser as a page that other sections put on a stack of theirs. */
export { FoldersHomeComponent } from './folders-home/folders-home.component';
