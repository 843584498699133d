/** The roles that users choose from; their texts are translated under "involvementType". */
export const roles = [1, 2, 3, 4, 5, 6, 7, 8, 9].map((number) => `involvementType${number}`);
